import { keepsDrawing } from "korvessa-ui/components/shared/tables/grouped/keeps-drawing";
import type { LoaderGiven } from "korvessa-ui/composers/paginable/elements";
import { clsx } from "korvessa-vendor/clsx";
import type { Ref } from "korvessa-vendor/react";

type Props = Pick<LoaderGiven, "id" | "direction" | "paginableRef"> &
  Readonly<{ innerRef?: Ref<never> | undefined }>;

/** An unseen row among the items: when it comes into view, the next page is asked for. */
export const Loader = keepsDrawing(({ id, direction, paginableRef, innerRef }: Props) => (
  <li aria-hidden id={id} className={clsx("loading-row", direction)} ref={paginableRef(innerRef)} />
));
