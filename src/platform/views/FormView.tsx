export { View as FormView } from 'react-native'
