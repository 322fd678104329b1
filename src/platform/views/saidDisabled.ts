/** Says that something is disabled which can be pressed all the same, to hear why. */
export const saidDisabled = (isDisabled: boolean) => ({ 'aria-disabled': isDisabled })
