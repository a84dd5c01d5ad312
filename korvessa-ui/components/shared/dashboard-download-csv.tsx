/*
 * Draws an icon and a text as a link, or as another element given by tag, and calls the caller's
 * handler on a click.
 */
import { Icon } from "korvessa-ui/components/shared/icon";
import { clsx } from "korvessa-vendor/clsx";
import { memo } from "korvessa-vendor/react";
import type { ElementType, HTMLAttributes, MouseEvent } from "korvessa-vendor/react";

type Props = Omit<HTMLAttributes<HTMLElement>, "onClick"> &
  Readonly<{
    downloadText?: string;
    icon?: string;
    tag?: ElementType;
    disabled?: boolean;
    onClick?: () => void;
    "data-cy"?: string | undefined;
  }>;

/** Asks for the figures of a dashboard as a table. */
export const DashboardDownloadCsv = memo(function DashboardDownloadCsv({
  downloadText = "Download as .CSV",
  icon = "fal fa-cloud-download",
  tag: Tag = "a",
  onClick,
  className,
  ...rest
}: Props) {
  const click = (event: MouseEvent): void => {
    // Keeps the link's placeholder address from being followed. The caller's handler gets no event
    // and so cannot undo this.
    event.preventDefault();
    onClick?.();
  };
  // The role and the address are given to a link only. The remaining props come after them and may
  // override them, whereas the class and the click handler come last and stand.
  return (
    <Tag
      {...(Tag === "a" && { role: "button", href: "#0" })}
      {...rest}
      className={clsx(className, "dashboard-history-metrics_csv")}
      onClick={click}
    >
      <Icon name={`${icon} l-mr-5`} />
      {downloadText}
    </Tag>
  );
});
