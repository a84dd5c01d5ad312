import { serviceAddress } from "korvessa-utilities/constants/service-address";

const script = (): string => serviceAddress("wallsIo", "https://walls.io/js/wallsio-widget-1.2.js");

export type Wall = Readonly<{
  address: string;
  title?: string | undefined;
  /** It grows with its content in place of scrolling. */
  growsWithContent: boolean;
}>;

type Options = Readonly<{ onFailure: () => void }>;

/** Puts a wall of posts into the element. Its script draws it where it stands. Answers what takes it away again. */
export function openWall(
  element: Element,
  { address, title, growsWithContent }: Wall,
  { onFailure }: Options,
): () => void {
  const tag = document.createElement("script");
  tag.src = script();
  tag.async = true;
  Object.assign(tag.dataset, {
    wallurl: address,
    ...(title && { title }),
    width: "100%",
    lazyload: "1",
    height: "800",
    ...(growsWithContent && { autoheight: "1" }),
  });
  tag.addEventListener("error", onFailure);
  element.append(tag);
  return () => {
    tag.removeEventListener("error", onFailure);
    element.replaceChildren();
  };
}
