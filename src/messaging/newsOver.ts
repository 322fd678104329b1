type Change<State> = (state: State) => State

/**
 * What happens while an answer is on its way must outlast it. It is done again on the answer, so a change must leave
 * alone what knows it already.
 */
export function newsOver<State>() {
  /** Questions under way, each with what its answer may not know of. */
  const questions = new Set<Change<State>[]>()

  /** For a question that is asked now; `end` when it has its answer, or gets none. */
  function begin() {
    const changes: Change<State>[] = []
    questions.add(changes)
    return {
      withNews: (answer: State): State => changes.reduce((state, change) => change(state), answer),
      end: () => void questions.delete(changes),
    }
  }

  return {
    begin,

    /** The change itself, for the state that is held. */
    noted(change: Change<State>): Change<State> {
      for (const changes of questions) changes.push(change)
      return change
    },

    async upToDate(asking: Promise<State>): Promise<State> {
      const { withNews, end } = begin()
      try {
        return withNews(await asking)
      } finally {
        end()
      }
    },
  }
}
