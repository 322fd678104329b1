const LONG = 'word '.repeat(2000)
const UNBROKEN = 'x'.repeat(10_000)
const FA = 'واژه\u200cها '.repeat(1200)
const PILED = `a${'\u0300\u0316'.repeat(600)}`
export const PILED_HIGH = `a${'\u0301'.repeat(100_000)}`

/** What a careless or malicious bot may put into the `meta` of its messages. */
export const badCards: Record<string, unknown> = {
  markup: {
    embeds: [
      {
        title: '<img src=x onerror="window.hacked=1">',
        url: 'javascript:window.hacked=1',
        description:
          '<script>window.hacked=1</script> [go](javascript:window.hacked=1) [on](https://a.example/"x") **b',
        author: { name: '<b>bold</b>', url: 'file:///etc/passwd' },
      },
    ],
    components: [
      { components: [{ type: 2, style: 5, label: 'open', url: 'javascript:window.hacked=1' }] },
      { components: [{ type: 2, style: 'constructor', custom_id: '__proto__', label: '<i>x</i>' }] },
    ],
  },
  'pictures of others': {
    embeds: [
      {
        title: 'Pictures',
        image: 'https://elsewhere.example/a.png',
        thumbnail: '//elsewhere.example/b.png',
        author: { name: 'me', icon: 'data:image/png;base64,AAAA' },
        footer: { text: 'foot', icon: 'http://elsewhere.example/c.png' },
      },
    ],
  },
  'colours and sizes': {
    embeds: [
      { title: 'Red', color: 'red;position:fixed', width: 9999, style: { position: 'fixed' } },
      { title: 'Beyond', color: 16_777_216 },
      { title: 'Below', color: -1, fields: [{ name: 'a', value: 'b', inline: 'yes', flex: 50 }] },
    ],
  },
  'fields of other kinds': {
    embeds: [null, 4, 'text', [], { title: { a: 1 }, description: 5, fields: 'no', footer: [], author: 7 }],
    embedsFallback: 'yes',
    components: [null, 7, { components: 'x' }, { components: [null, { type: 9 }, { type: 3, options: 4 }] }],
    interaction: { name: 'x', user: 5 },
    mentions: [],
  },
  'no lists at all': { embeds: 'text', components: {}, bot: [], interaction: 4 },
  'a time that is none': {
    embeds: [
      { title: 'When?', timestamp: 'never' },
      { title: 'Late', timestamp: 1e300 },
    ],
  },
  'ten thousand characters': {
    interaction: { name: UNBROKEN, user: { name: LONG } },
    embeds: [
      {
        title: UNBROKEN.slice(0, 3000),
        author: { name: UNBROKEN },
        description: LONG,
        fields: [
          { name: UNBROKEN.slice(0, 500), value: FA.slice(0, 500), inline: true },
          { name: PILED, value: UNBROKEN.slice(0, 500), inline: true },
        ],
        footer: { text: FA },
      },
    ],
    components: [
      { components: [{ type: 2, label: LONG, emoji: UNBROKEN, custom_id: 'a' }] },
      {
        components: [
          { type: 3, custom_id: 'b', placeholder: UNBROKEN, options: [{ label: FA, value: 'c' }] },
        ],
      },
    ],
  },
  'a hundred thousand marks': {
    interaction: { name: PILED_HIGH, user: { name: PILED_HIGH } },
    embeds: [
      {
        title: PILED_HIGH,
        description: PILED_HIGH,
        author: { name: PILED_HIGH },
        fields: [{ name: PILED_HIGH, value: PILED_HIGH }],
        footer: { text: PILED_HIGH },
      },
    ],
    components: [
      {
        components: [
          { type: 2, label: PILED_HIGH, custom_id: 'a' },
          { type: 3, custom_id: 'b', placeholder: PILED_HIGH, options: [] },
        ],
      },
    ],
  },
  'lyrics of marks': { bot: { kind: 'lyrics', title: PILED_HIGH, artist: PILED_HIGH, text: PILED_HIGH } },
  'pictures that are none': {
    embeds: [{ title: 'Broken', image: '/uploads/none.png', thumbnail: '/uploads/../api/chats' }],
  },
  'a song of nothing': { bot: { kind: 'nowplaying' } },
  'a song of other kinds': {
    bot: {
      kind: 'nowplaying',
      by: { name: FA, cmd: UNBROKEN },
      track: {
        title: UNBROKEN,
        author: {},
        durationMs: 1e308,
        art: '/uploads/none.png',
        url: 'https://',
        via: [],
      },
      state: { positionMs: 'x', at: {}, volume: {}, loop: 7, queueCount: 1e300 },
      components: [{ buttons: [{ id: 'a', icon: LONG, style: 'x' }, { icon: 'no id' }, null] }, 4],
    },
  },
  'a search of other kinds': {
    bot: {
      kind: 'search',
      query: LONG,
      items: [null, 4, { title: UNBROKEN, author: FA, n: 1, source: 'constructor' }, { n: 'x' }],
      components: [{ buttons: [{ id: 'music:pick:1', icon: 'n1' }] }],
    },
  },
  'a queue of other kinds': {
    bot: { kind: 'queue', items: 'x', pages: 1e9, totalMs: -5, now: 7, total: '3' },
  },
  'long lyrics': { bot: { kind: 'lyrics', title: LONG, artist: UNBROKEN, text: `${LONG}\n${UNBROKEN}` } },
  'help of other kinds': {
    bot: { kind: 'help', commands: [null, { name: UNBROKEN, arg: '__proto__' }, { arg: 'query' }] },
  },
  'a notice of other kinds': {
    bot: { key: 'play_failed', params: { title: {}, reason: 'constructor' }, tone: 4 },
  },
  'an unknown kind': { bot: { kind: 'constructor', key: '__proto__' } },
}
