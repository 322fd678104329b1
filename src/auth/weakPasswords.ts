const LISTED = [
  'password password1 password12 password123 password1234 passw0rd p@ssword p@ssw0rd pa55word passwort',
  'pass1234 pass12345',
  'welcome welcome1 welcome123 admin admin1 admin123 admin1234 administrator login login123 letmein',
  'letmein1 iloveyou iloveyou1 iloveu lovely loveme changeme',
  'qwerty123 qwerty1234 qwerty12345 qwe123 qazwsx123 qweasd qweasdzxc asd123 asdf1234 zxcvbn123',
  '1q2w3e4r5t abc123 abcd1234 abc12345 a123456 a1234567 147258 147258369 159753 741852963 123qwe 123abc',
  '789456123',
  '112233 11223344 121212 123321 1234321 12344321 131313 102030 10203040 135790 246810 654321a',
  'dragon monkey tiger123 football baseball superman batman spiderman pokemon princess sunshine shadow',
  'master killer soccer trustno1 hunter flower summer',
  'iran iran123 iran1234 tehran tehran123 persia persian persepolis perspolis piroozi esteghlal',
  'esteqlal estghlal salam salam123 salam1234',
  'mohammad mohammad123 ali123 ali1234 reza123 reza1234 hossein hossein123 fatemeh fatemeh123 maryam',
  'maryam123 zahra123 sara1234 mahdi123 amir1234',
  'google facebook instagram',
  'tavik tavik123 tavik1234',
]

/** What many people choose, and those who guess try first; in lower case. */
export const WEAK_PASSWORDS: ReadonlySet<string> = new Set(LISTED.flatMap((line) => line.split(' ')))
