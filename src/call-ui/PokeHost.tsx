export function PokeHost() {
  return null
}
