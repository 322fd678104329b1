type Change<State> = (state: State) => State

/** What happens while an answer is on its way must outlast it. */
export function newsOver<State>() {
  /** Questions under way, each with what its answer may not know of. */
  const questions = new Set<Change<State>[]>()
  return {
    /** The change itself, for the state that is held. */
    noted(change: Change<State>): Change<State> {
      for (const changes of questions) changes.push(change)
      return change
    },

    async upToDate(asking: Promise<State>): Promise<State> {
      const changes: Change<State>[] = []
      questions.add(changes)
      try {
        const answer = await asking
        return changes.reduce<State>((state, change) => change(state), answer)
      } finally {
        questions.delete(changes)
      }
    },
  }
}
