export const removalTexts = {
  'removal.title': { fa: 'غیرفعال کردن یا حذف حساب', en: 'Account removal' },
  'removal.desc': {
    fa: 'غیرفعال کردن حساب، دسترسی به آن را موقتاً می\u200cبندد؛ حذف حساب، همه\u200cی اطلاعات شما را برای همیشه پاک می\u200cکند.',
    en: 'Disabling closes access temporarily; deleting removes all your data for good.',
  },
  'removal.disable': { fa: 'غیرفعال کردن حساب', en: 'Disable account' },
  'removal.delete': { fa: 'حذف حساب', en: 'Delete account' },
  'removal.whatHappens': { fa: 'چه اتفاقی می\u200cافتد:', en: 'What happens:' },
  'removal.disableP1': {
    fa: 'همین حالا از همه\u200cی دستگاه\u200cها خارج می\u200cشوید.',
    en: 'You’re signed out on every device right away.',
  },
  'removal.disableP2': {
    fa: 'هیچ\u200cکس نمی\u200cتواند به شما پیام بدهد، تماس بگیرد، شما را به گروه اضافه کند، درخواست دوستی بفرستد یا در جست\u200cوجو پیدایتان کند؛ آفلاین نشان داده می\u200cشوید.',
    en: 'Nobody can message you, call you, add you to a group, send you a friend request or find you in search. You show as offline.',
  },
  'removal.disableP3': {
    fa: 'گفتگوها، گروه\u200cها، سرورها و دوستانتان همان\u200cطور که هستند می\u200cمانند.',
    en: 'Your chats, groups, servers and friends stay as they are.',
  },
  'removal.disableP4': {
    fa: 'برای برگشتن کافی است دوباره وارد شوید و حساب را فعال کنید.',
    en: 'To come back, just sign in again and turn your account back on.',
  },
  'removal.disableConfirm': { fa: 'غیرفعال کردن حساب', en: 'Disable account' },
  'removal.disabledDone': {
    fa: 'حسابتان غیرفعال شد. هر وقت خواستید وارد شوید تا دوباره فعال شود.',
    en: 'Your account is disabled. Sign in any time to turn it back on.',
  },
  'removal.deleteNow': { fa: 'همین حالا:', en: 'Right away:' },
  'removal.deleteNowP1': {
    fa: 'از همه\u200cی دستگاه\u200cها خارج می\u200cشوید و دیگر کسی نمی\u200cتواند به شما پیام بدهد، تماس بگیرد، اضافه\u200cتان کند یا پیدایتان کند.',
    en: 'You’re signed out on every device, and nobody can message, call, add or find you.',
  },
  'removal.deleteNowP2': {
    fa: 'تا {n} روز می\u200cتوانید پشیمان شوید: وارد شوید و حذف را لغو کنید.',
    en: 'For {n} days you can change your mind: sign in and cancel the deletion.',
  },
  'removal.deleteLater': { fa: 'بعد از {n} روز، برای همیشه:', en: 'After {n} days, for good:' },
  'removal.deleteLaterP1': {
    fa: 'نام کاربری، نام نمایشی، تصویر، کاور، بیو و نام بازی\u200cتان پاک می\u200cشود.',
    en: 'Your username, display name, picture, banner, bio and game name are removed.',
  },
  'removal.deleteLaterP2': {
    fa: 'شماره موبایلتان از تاویک برداشته می\u200cشود (با آن می\u200cشود حساب تازه ساخت).',
    en: 'Your phone number is removed from Tavik (it can make a new account).',
  },
  'removal.deleteLaterP3': {
    fa: 'دوستان، مسدودها، صداهای ساندبورد، آمار بازی\u200cها و چت تاویکی شما پاک می\u200cشود.',
    en: 'Your friends, blocks, soundboard sounds, game stats and your Tavik chat are deleted.',
  },
  'removal.deleteLaterP4': {
    fa: 'از همه\u200cی گروه\u200cها و سرورها خارج می\u200cشوید (گروهی که مالکش هستید به قدیمی\u200cترین عضوش می\u200cرسد).',
    en: 'You leave every group and server (a group you own passes to its longest-standing member).',
  },
  'removal.deleteStays': {
    fa: 'پیام\u200cهایی که قبلاً فرستاده\u200cاید در گفتگوهای دیگران می\u200cمانند، با نام «حساب حذف\u200cشده».',
    en: 'Messages you already sent stay in other people’s chats, under “Deleted account”.',
  },
  'removal.ownsServers': {
    fa: 'مالک این سرورها هستید؛ اول در تنظیمات سرور در \u2066web.tavik.example\u2069 مالکیتشان را به کس دیگری بدهید یا حذفشان کنید.',
    en: 'You own these servers. First transfer their ownership to someone else or delete them, in the server settings at web.tavik.example.',
  },
  'removal.adminCannotDelete': {
    fa: 'حساب مدیر را نمی\u200cشود حذف کرد؛ اول مدیر دیگری باید نقش مدیر را از شما بردارد.',
    en: 'An admin account can’t be deleted. Another admin has to remove your admin role first.',
  },
  'removal.typeUsername': {
    fa: 'برای تأیید، نام کاربری\u200cتان ({name}) را بنویسید',
    en: 'Type your username ({name}) to confirm',
  },
  'removal.typeUsernameWrong': { fa: 'نام کاربری درست نیست.', en: 'The username doesn’t match.' },
  'removal.deleteConfirm': { fa: 'حذف حسابم', en: 'Delete my account' },
  'removal.deleteRequested': {
    fa: 'حساب شما {n} روز دیگر حذف می\u200cشود؛ اگر پیش از آن وارد شوید، می\u200cتوانید لغوش کنید.',
    en: 'Your account will be deleted in {n} days. Sign in before then to cancel.',
  },
  'removal.failed': { fa: 'انجام نشد؛ دوباره امتحان کنید.', en: 'That didn’t work. Try again.' },
  'removal.err.passwordTries': {
    fa: 'تلاش\u200cهای زیادی شد؛ یک ربع بعد دوباره امتحان کنید.',
    en: 'Too many tries. Try again in 15 minutes.',
  },
  'removal.err.tooMany': {
    fa: 'درخواست\u200cها زیاد بود؛ کمی بعد دوباره امتحان کنید.',
    en: 'Too many requests. Try again a little later.',
  },
  'comeBack.reactivateTitle': { fa: 'حساب شما غیرفعال است', en: 'Your account is disabled' },
  'comeBack.reactivateSub': { fa: 'برای ادامه دوباره فعالش کنید', en: 'Turn it back on to continue' },
  'comeBack.reactivateInfo': {
    fa: 'این حساب را خودتان غیرفعال کرده\u200cاید. دوباره فعالش کنیم و وارد شوید؟ بقیه هم دوباره می\u200cتوانند به شما پیام بدهند.',
    en: 'You disabled this account. Turn it back on and sign in? People will be able to reach you again.',
  },
  'comeBack.reactivate': { fa: 'فعال کردن دوباره\u200cی حسابم', en: 'Turn my account back on' },
  'comeBack.restoreTitle': { fa: 'حساب شما در حال حذف است', en: 'Your account is being deleted' },
  'comeBack.restoreSub': { fa: 'هنوز می\u200cتوانید نگهش دارید', en: 'You can still keep it' },
  'comeBack.restoreInfo': {
    fa: 'این حساب قرار است روز {date} برای همیشه حذف شود. حذف را لغو کنیم و وارد شوید؟',
    en: 'This account is scheduled to be deleted for good on {date}. Cancel the deletion and sign in?',
  },
  'comeBack.restoreInfoUndated': {
    fa: 'این حساب قرار است برای همیشه حذف شود. حذف را لغو کنیم و وارد شوید؟',
    en: 'This account is scheduled to be deleted for good. Cancel the deletion and sign in?',
  },
  'comeBack.restore': { fa: 'لغو حذف و ورود', en: 'Cancel deletion and sign in' },
  'comeBack.notNow': { fa: 'فعلاً نه', en: 'Not now' },
  'comeBack.err.ticketExpired': {
    fa: 'مهلت این مرحله تمام شد؛ دوباره وارد شوید',
    en: 'This step timed out. Sign in again.',
  },
  'comeBack.err.accountDeleted': { fa: 'این حساب حذف شده است', en: 'This account has been deleted.' },
} as const
