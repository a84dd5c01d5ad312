/**
 * How the facade of a library that only the server has is written, so that the browser never loads it:
 *
 *     const library = KORVESSA_SIDE === "server" ? await import("name") : absentOnClient<typeof import("name")>();
 *
 * The facade compares the bundler's constant itself: a comparison that is imported from another module is
 * folded too late, and the library would still be built into a file of the client.
 */
declare global {
  const KORVESSA_SIDE: "client" | "server";
}

/**
 * What the browser gets in the library's place: an object without members. It bears the library's type
 * because shared modules import such a facade and use it on server paths only.
 */
export const absentOnClient = <Library extends object>(): Library => Object.create(null);
