/*
 * Draws the map selector in a bar, followed by the buttons that the caller supplies, if any.
 * Selector and buttons get the same props, so added buttons know the same maps and the same
 * selection.
 */
import { Select } from "korvessa-ui/components/maps/controls/select";
import type { SelectProps } from "korvessa-ui/components/maps/controls/select";
import { withElementQueries } from "korvessa-ui/composers/with-element-queries/with-element-queries";
import { clsx } from "korvessa-vendor/clsx";
import type { ReactNode } from "korvessa-vendor/react";

type Props = SelectProps &
  Readonly<{
    className?: string | undefined;
    /** Draws further buttons. */
    renderButtons?: ((props: Props) => ReactNode) | undefined;
  }>;

/** What stands above a map. */
export const Toolbar = withElementQueries()((props: Props) => (
  <div className={clsx("toolbar", props.className)}>
    <div className="toolbar_buttons">
      <Select {...props} />
      {props.renderButtons?.(props)}
    </div>
  </div>
));
