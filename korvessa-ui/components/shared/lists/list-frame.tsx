/*
 * Lays out a list as a section with an optional title, a toolbar, and a body that holds the rows
 * and an optional jumper. ListFrame arranges these parts and hands its other props on to
 * ListSection, which makes the outer element and ties it to the hook for the room below.
 * ListSection can also be used alone, around other contents.
 */
import { ListWrapper } from "korvessa-ui/components/shared/lists/wrapper";
import { useRoomBelow } from "korvessa-ui/components/shared/lists/use-room-below";
import type { WidgetViewProps } from "korvessa-ui/components/widgets/widget-frame";
import type { ClassValue } from "korvessa-vendor/clsx";
import { createElement } from "korvessa-vendor/react";
import type { PropsWithChildren, ReactNode } from "korvessa-vendor/react";

type Props = PropsWithChildren<
  Pick<WidgetViewProps, "styleName" | "tagName" | "style"> &
    Readonly<{
      className?: ClassValue;
      title?: string | undefined;
      toolbar: ReactNode;
      jumper?: ReactNode;
    }>
>;

type SectionProps = Pick<Props, "styleName" | "tagName" | "style" | "className" | "children">;

/** The section of a list, which fills what the page has left. */
export function ListSection({ styleName, tagName = "section", style, className, children }: SectionProps) {
  // The result goes on the outer element as its ref, so the hook works with the whole section and
  // not with the inner container.
  const frame = useRoomBelow();
  // The tag is known only at run time, hence createElement in place of markup. What styleName
  // gives is spread first, so the style and ref set here win over the same keys in it.
  return createElement(
    tagName,
    { ...styleName("section", "flexlist", className), style, ref: frame },
    <div {...styleName("container")}>{children}</div>,
  );
}

/** Such a section whose toolbar stays, while the list scrolls below it. */
export const ListFrame = ({ title, toolbar, jumper, children, ...section }: Props) => (
  <ListSection {...section}>
    {title && <h1 className="flexlist_title">{title}</h1>}
    {toolbar}
    <div className="flexlist_body">
      <ListWrapper>{children}</ListWrapper>
      {jumper}
    </div>
  </ListSection>
);
