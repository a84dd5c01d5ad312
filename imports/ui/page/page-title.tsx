import { useEffect } from "korvessa-vendor/react";

/** The title of the page that is shown, in the place of the one with which the document came. */
export function PageTitle({ children }: Readonly<{ children: string }>) {
  useEffect(() => document.querySelector("title[data-first]")?.remove(), []);
  return <title>{children}</title>;
}
