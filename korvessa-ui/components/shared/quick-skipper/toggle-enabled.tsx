import { Icon } from "korvessa-ui/components/shared/icon";
import { getDisplayName } from "korvessa-vendor/composers";
import { useState } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Toggling = Readonly<{ onToggleShow?: ((isShown: boolean) => void) | undefined }>;

/** The composed jump bar is asked for the same, but for what the button decides. */
type Toggle = <Props extends Readonly<{ visible?: boolean }>>(
  Jumper: ComponentType<Props>,
) => ComponentType<Omit<Props, "visible"> & Toggling>;

/** Puts a button before a jump bar that hides and shows it. */
export function toggleEnabled(): Toggle;
export function toggleEnabled() {
  return (Jumper: ComponentType<Toggling & Readonly<{ visible?: boolean }>>): ComponentType<Toggling> => {
    const Toggled = (props: Toggling) => {
      const [visible, setVisible] = useState(true);
      const turn = (): void => {
        setVisible(!visible);
        props.onToggleShow?.(!visible);
      };
      return (
        <>
          <div className="jumper-toggle">
            <button type="button" aria-label="Jump bar" aria-pressed={visible} onClick={turn}>
              <Icon name="fa fa-list" />
            </button>
          </div>
          <Jumper {...props} visible={visible} />
        </>
      );
    };
    Toggled.displayName = `toggleEnabled(${getDisplayName(Jumper)})`;
    return Toggled;
  };
}
