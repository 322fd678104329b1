interface FileDialogOptions {
  /** As the browser takes it: "image/*,video/*". */
  accept?: string
  multiple?: boolean
  /** Phones open their camera in place of the dialog. */
  capture?: boolean
}

/** Lets the user choose files; none when they close the dialog. */
export function askForFiles({ accept, multiple, capture }: FileDialogOptions): Promise<File[]> {
  const input = document.createElement('input')
  input.type = 'file'
  input.accept = accept ?? ''
  input.multiple = multiple ?? false
  if (capture) input.setAttribute('capture', 'environment')
  input.hidden = true
  // Some browsers forget a dialog whose field is not in the page.
  document.body.append(input)
  return new Promise((resolve) => {
    const answer = () => {
      resolve([...(input.files ?? [])])
      input.remove()
    }
    input.addEventListener('change', answer)
    input.addEventListener('cancel', answer)
    input.click()
  })
}
