import type { HTMLAttributes } from "korvessa-vendor/react";

type Props = HTMLAttributes<HTMLElement> & Readonly<{ name?: string | undefined }>;

/** A picture of the icon font. Screen readers pass over it unless it has a name of its own. */
export const Icon = ({ name, ...rest }: Props) => (
  <i aria-hidden={rest["aria-label"] || rest.title ? undefined : true} {...rest} className={name} />
);
