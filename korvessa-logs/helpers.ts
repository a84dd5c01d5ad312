/** What the console could do before anything replaced it; bound, so that it works wherever it is kept. */
export const oldConsoleMethods = {
  log: console.log.bind(console),
  debug: console.debug.bind(console),
  error: console.error.bind(console),
  warn: console.warn.bind(console),
  info: console.info.bind(console),
};
