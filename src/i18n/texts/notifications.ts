export const notificationsTexts = {
  'notif.title': { fa: 'اعلان\u200cها', en: 'Notifications' },
  'notif.desc': {
    fa: 'این گوشی پیام\u200cها و تماس\u200cها را چطور به شما خبر بدهد.',
    en: 'How this phone tells you about messages and calls.',
  },
  'notif.messages': { fa: 'پیام\u200cها', en: 'Messages' },
  'notif.playSample': { fa: 'پخش نمونه', en: 'Play sample' },
  'notif.messageSound': { fa: 'صدای پیام جدید', en: 'New message sound' },
  'notif.messageSoundDesc': {
    fa: 'با رسیدن پیام جدید، یک صدای کوتاه پخش می\u200cشود.',
    en: 'A short sound when a new message arrives.',
  },
  'notif.messageVibrate': { fa: 'لرزش پیام جدید', en: 'New message vibration' },
  'notif.messageVibrateDesc': {
    fa: 'با رسیدن پیام جدید، گوشی کوتاه می\u200cلرزد.',
    en: 'A short vibration when a new message arrives.',
  },
  'notif.messagesNote': {
    fa: 'پیام\u200cهای خودتان، گفتگویی که همین حالا باز و جلوی چشم شماست، گفتگوها و سرورهای بی\u200cصدا، و وقتی وضعیت\u200cتان «مشغول» است یا در تماس هستید، صدا و لرزش ندارند. بلندی صدای اعلان و حالت بی\u200cصدای گوشی هم رعایت می\u200cشود.',
    en: "Your own messages, the chat open in front of you, muted chats and servers, and the times your status is Busy or you are in a call make no sound or vibration. The phone's notification volume and silent mode apply too.",
  },
  'notif.systemNote': {
    fa: 'وقتی تاویک جلوی چشم شما نیست، پیام\u200cهایی که به گوشی می\u200cرسند به\u200cصورت اعلان گوشی نمایش داده می\u200cشوند؛ با خاموش بودن «صدای پیام جدید» این اعلان\u200cها بی\u200cصدا می\u200cآیند.',
    en: 'When Tavik is not in front of you, messages that reach the phone are shown as phone notifications; with New message sound off they arrive silently.',
  },
  'notif.calls': { fa: 'تماس\u200cها', en: 'Calls' },
  'notif.callSound': { fa: 'صدای زنگ تماس', en: 'Ringtone' },
  'notif.callSoundDesc': {
    fa: 'با تماس ورودی، گوشی زنگ می\u200cخورد.',
    en: 'The phone rings for an incoming call.',
  },
  'notif.ringVibrate': { fa: 'لرزش هنگام زنگ', en: 'Vibrate while ringing' },
  'notif.ringVibrateDesc': {
    fa: 'با تماس ورودی گوشی می\u200cلرزد؛ تماس دوم در حین تماس با یک لرزش کوتاه خبر داده می\u200cشود.',
    en: 'The phone vibrates for an incoming call; a second call during a call is announced with a short buzz.',
  },
  'notif.voiceStateSounds': { fa: 'صدای قطع و وصل میکروفون', en: 'Mute and unmute sounds' },
  'notif.voiceStateSoundsDesc': {
    fa: 'وقتی میکروفون یا صدا را قطع یا وصل می\u200cکنید، یک صدای کوتاه پخش می\u200cشود.',
    en: 'A short sound when you turn your mic or sound off or back on.',
  },
  'notif.app': { fa: 'باز شدن تاویک', en: 'Opening Tavik' },
  'notif.logoSound': { fa: 'صدای لوگوی تاویک', en: 'Tavik logo sound' },
  'notif.logoSoundDesc': {
    fa: 'پرش گربه با یکی از سه صدای کوتاه پخش می\u200cشود، هر بار یکی دیگر. وقتی گوشی بی\u200cصدا یا روی لرزش است پخش نمی\u200cشود.',
    en: "The cat's little bounce plays one of three short sounds, a different one each time. Not while the phone is on silent or vibrate.",
  },
  'notif.muted': { fa: 'بی\u200cصداشده\u200cها', en: 'Muted' },
  'notif.mutedNote': {
    fa: 'گفتگو، سرور یا کانال بی\u200cصدا نه صدا دارد و نه لرزش، ولی پیام\u200cهای خوانده\u200cنشده\u200cاش همچنان شمرده می\u200cشوند و تماس\u200cها زنگ می\u200cخورند.',
    en: 'A muted chat, server or channel makes no sound or vibration, but its unread messages are still counted and calls still ring.',
  },
  'notif.phone': { fa: 'این گوشی', en: 'This phone' },
  'notif.open': { fa: 'باز کردن', en: 'Open' },
  'notif.allow': { fa: 'اجازه دادن', en: 'Allow' },
  'notif.allowNotifications': { fa: 'اعلان\u200cهای تاویک خاموش است', en: "Tavik's notifications are off" },
  'notif.allowNotificationsDesc': {
    fa: 'بدون اعلان، تماس\u200cها و پیام\u200cها وقتی تاویک بسته است خبر داده نمی\u200cشوند.',
    en: "Without notifications, calls and messages can't reach you while Tavik is closed.",
  },
  'notif.refusedByBrowser': {
    fa: 'مرورگر اجازه نمی\u200cدهد. اعلان\u200cها را در تنظیمات مرورگر برای این سایت روشن کنید.',
    en: 'The browser refuses. Turn notifications on for this site in its settings.',
  },
  'notif.fullScreen': { fa: 'نمایش تماس روی صفحه\u200cی قفل', en: 'Show calls over the lock screen' },
  'notif.fullScreenDesc': {
    fa: 'اختیاری. اندروید اجازه\u200cی نمایش تمام\u200cصفحه\u200cی تماس را به تاویک نداده؛ بدون آن هم تماس با صدای زنگ به\u200cصورت اعلان بالای صفحه می\u200cآید.',
    en: "Optional. Android hasn't allowed Tavik to show calls full screen; without it a call still comes as a notification at the top of the screen, with its ringtone.",
  },
  'notif.autostart': { fa: 'اجرای خودکار', en: 'Autostart' },
  'notif.autostartDesc': {
    fa: 'اختیاری، برای گوشی\u200cهای شیائومی: «اجرای خودکار» را برای تاویک روشن کنید تا تماس\u200cها و پیام\u200cها وقتی تاویک بسته است هم برسند.',
    en: 'Optional, for Xiaomi phones: turn on Autostart for Tavik so calls and messages also arrive while Tavik is closed.',
  },
  'notif.miuiPopups': { fa: 'پاسخ از روی اعلان تماس', en: 'Answering from the call notification' },
  'notif.miuiPopupsDesc': {
    fa: 'برای گوشی\u200cهای شیائومی: در «سایر مجوزها»، «نمایش پنجره\u200cهای بازشو هنگام اجرا در پس\u200cزمینه» و «نمایش روی صفحه\u200cی قفل» را برای تاویک روشن کنید تا دکمه\u200cی «پاسخ» در اعلان تماس، تاویک را باز کند و تماس وصل شود.',
    en: 'For Xiaomi phones: under "Other permissions", turn on "Display pop-up windows while running in the background" and "Show on Lock screen" for Tavik, so Answer on a call notification opens Tavik and connects the call.',
  },
  'notif.incomingVideo': { fa: 'تماس تصویری ورودی', en: 'Incoming video call' },
  'notif.groupCalling': { fa: '{name} تماس می\u200cگیرد', en: '{name} is calling' },
  'notif.waitingHint': {
    fa: 'با پاسخ دادن، تماس فعلی\u200cتان تمام می\u200cشود',
    en: 'Answering ends your current call',
  },
  'notif.answerSwitch': { fa: 'پاسخ و پایان تماس فعلی', en: 'Answer and end current call' },
  'notif.channelCalls': { fa: 'تماس\u200cهای ورودی', en: 'Incoming calls' },
  'push.on': {
    fa: 'تماس\u200cها و پیام\u200cها حتی وقتی تاویک بسته است به این گوشی می\u200cرسند.',
    en: 'Calls and messages reach this phone even when Tavik is closed.',
  },
  'push.off': {
    fa: 'تماس\u200cها و پیام\u200cها فقط وقتی تاویک باز است یا هنوز در پس\u200cزمینه وصل است خبر داده می\u200cشوند.',
    en: 'Calls and messages are announced only while Tavik is open or still connected in the background.',
  },
  'push.noServices': {
    fa: 'این گوشی سرویس\u200cهای گوگل\u200cپلی ندارد؛ تماس\u200cها و پیام\u200cها فقط وقتی تاویک باز است یا هنوز در پس\u200cزمینه وصل است خبر داده می\u200cشوند.',
    en: 'This phone has no Google Play services: calls and messages are announced only while Tavik is open or still connected in the background.',
  },
  'push.contactJoined': { fa: '{name} به تاویک اومد', en: '{name} joined Tavik' },
  'push.contactJoinedSomeone': {
    fa: 'یکی از مخاطبینت به تاویک اومد',
    en: 'One of your contacts joined Tavik',
  },
} as const
