/** Set by the bundler. Tests and single modules run without a build. */
declare const KORVESSA_VERSION: string | undefined;

/** The application's version. */
export const appVersion = typeof KORVESSA_VERSION === "string" ? KORVESSA_VERSION : "development";
