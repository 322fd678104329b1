// Before all screens: a push may start the program without any.
import '@/push/background'
import 'expo-router/entry'
