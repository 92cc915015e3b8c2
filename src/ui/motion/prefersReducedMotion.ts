/** Whether the user has asked the phone to avoid animations. */
export const prefersReducedMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches;
