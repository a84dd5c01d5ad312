import type { ShownAttribute } from "korvessa-ui/containers/attribute/helpers";
import type { CordovaTarget } from "korvessa-ui/components/shared/app-link-helpers";
import type { StyleName } from "korvessa-ui/composers/style-names/style-names";
import { clsx } from "korvessa-vendor/clsx";
import type { ReactNode } from "korvessa-vendor/react";

/** What the display of an attribute gets, whatever its type. */
export type DisplayProps = Readonly<{
  /** What the record holds. */
  value?: unknown;
  /** The attribute's label. */
  name?: string | undefined;
  displayTitle?: boolean | undefined;
  className?: string | undefined;
  styleName?: StyleName | undefined;
  attribute?: ShownAttribute | undefined;
  /** The record that holds the value. */
  attributeOwner?: unknown;
  /** Where the list lies that the links of labels lead to. */
  baseUrl?: string | undefined;
  displayAsButton?: boolean | undefined;
  /** Labels have the whole chip in their colour. */
  filled?: boolean | undefined;
  isMobile?: boolean | undefined;
  shouldEmbedVideo?: boolean | undefined;
  cordovaTarget?: CordovaTarget | undefined;
}>;

type BlockProps = Pick<DisplayProps, "name" | "displayTitle" | "className"> &
  Readonly<{
    /** The class that the sheets of the widgets know. */
    kind: string;
    children?: ReactNode;
  }>;

/** The element of a value, with its title. */
export const DisplayBlock = ({ name, displayTitle = false, className, kind, children }: BlockProps) => (
  <div className={clsx(kind, className)}>
    {displayTitle && <h4>{name}</h4>}
    {children}
  </div>
);

/** A value as a text; nothing for what is no text or number. */
export const toText = (value: unknown): string | undefined =>
  typeof value === "string" || typeof value === "number" ? String(value) : undefined;
