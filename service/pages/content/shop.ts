import type { ShopOffer } from '../pageProtocol'
import { startPage } from './bridge'
import { ask, connect, draw, dress, follow, go, make, nobody, say, signedIn } from './kit'

const isWardrobe = () => new URLSearchParams(location.search).get('tab') === 'mine'

/** Things to wear. What costs money is paid for on the bank's own page. */
startPage(() => {
  dress(say('فروشگاه', 'Shop'))
  const session = signedIn()
  if (!session) {
    draw(nobody())
    return
  }
  let offers: ShopOffer[] = []

  const buy = async ({ id }: ShopOffer) => {
    const { payAt } = await ask<{ payAt: string }>('POST', '/shop/orders', { itemId: id })
    location.assign(payAt)
  }
  const wear = async ({ id, isWorn }: ShopOffer) => {
    await ask('PUT', '/shop/worn', { itemId: id, isWorn: !isWorn })
    await load()
  }
  const price = ({ price: thousands }: ShopOffer) =>
    say(`${thousands.toLocaleString('fa')} هزار تومان`, `${thousands},000 tomans`)
  const card = (offer: ShopOffer) =>
    make(
      'div',
      { class: 'card' },
      make('img', { src: offer.picture, alt: '' }),
      make('strong', {}, say(offer.name.fa, offer.name.en)),
      offer.isOwned
        ? make(
            'button',
            { 'aria-pressed': String(offer.isWorn), onclick: () => void wear(offer) },
            offer.isWorn ? say('درآوردن', 'Take off') : say('پوشیدن', 'Wear'),
          )
        : make('button', { class: 'main', onclick: () => void buy(offer) }, price(offer)),
    )
  const tab = (path: string, isOpen: boolean, name: string) =>
    make('button', { role: 'tab', 'aria-selected': String(isOpen), onclick: () => go(path) }, name)

  const render = () => {
    const shown = isWardrobe() ? offers.filter(({ isOwned }) => isOwned) : offers
    draw(
      make(
        'div',
        { class: 'row', role: 'tablist' },
        tab('/shop', !isWardrobe(), say('فروشگاه', 'Shop')),
        tab('/shop?tab=mine', isWardrobe(), say('چیزهای من', 'Mine')),
      ),
      shown.length === 0 && make('p', { class: 'hint' }, say('هنوز چیزی نداری.', 'You own nothing yet.')),
      make('div', { class: 'cards' }, ...shown.map(card)),
    )
  }
  const load = async () => {
    offers = await ask<ShopOffer[]>('GET', '/shop/items')
    render()
  }
  connect(session.token).on('shop:changed', () => void load())
  follow(render)
  void load()
})
