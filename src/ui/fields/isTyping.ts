/** Whether a text field has the focus, so that its text may be incomplete. */
export const isTyping = () =>
  !!document.activeElement?.matches('textarea, input:not([type=checkbox], [type=radio], [type=range])');

/** Ends typing by taking the focus from the text field. Other elements keep the focus. */
export const endTyping = () => isTyping() && (document.activeElement as HTMLElement).blur();
