/** Whether a text is being typed, so that what stands in its field may be half of it. */
export const isTyping = () =>
  !!document.activeElement?.matches('textarea, input:not([type=checkbox], [type=radio], [type=range])');

/** What is being typed counts as typed to the end. Whatever else has the focus keeps it. */
export const endTyping = () => isTyping() && (document.activeElement as HTMLElement).blur();
