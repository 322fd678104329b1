/** None: the list would hand them on to an element of the page, which knows none of them. */
export const fastListProps = (_props: object) => ({})
