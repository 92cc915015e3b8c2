/** The ground floor of a house, as a picture. */
export const plan = `<svg xmlns="http://www.w3.org/2000/svg" width="800" height="600" viewBox="0 0 800 600">
<rect width="800" height="600" fill="#f4f1ea"/><g fill="none" stroke="#5b5b5b" stroke-width="8">
<path d="M40 40h720v520H40zM400 40v300M400 420v140M40 340h220M340 340h420"/></g></svg>`;
