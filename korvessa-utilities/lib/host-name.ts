/** The name in an address of any form: "//event.example:3000", "https://event.example/page" or the bare name. */
export function hostNameOf(address: string): string | undefined {
  const bare = address.replace(/^(?:[a-z]+:)?\/\//i, "");
  return URL.canParse(`http://${bare}`) ? new URL(`http://${bare}`).hostname : undefined;
}
