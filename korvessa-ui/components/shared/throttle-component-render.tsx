import { getDisplayName } from "korvessa-vendor/composers";
import { omit, throttle } from "korvessa-vendor/lodash";
import { useLayoutEffect, useMemo, useRef, useState } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Options<Props> = Readonly<{
  /** Properties for which this answers false are drawn at once. */
  shouldThrottle?: (next: Props, previous: Props) => boolean;
  leading?: boolean;
  trailing?: boolean;
}>;

type AnyProps = Readonly<Record<string, unknown>>;

/** What React itself reads of a component, and would misunderstand on another one. */
const REACTS_OWN = ["$$typeof", "type", "compare", "render", "contextType", "defaultProps", "propTypes"];

/** For properties that change many times a second: the component is drawn at most once in so many milliseconds. */
export function throttleComponentRender<Needed extends object = object>(
  wait: number,
  options?: Options<Needed>,
): <Props extends Needed>(View: ComponentType<Props>) => ComponentType<Props>;
export function throttleComponentRender(
  wait: number,
  { shouldThrottle = () => true, ...throttling }: Options<AnyProps> = {},
) {
  return (View: ComponentType<AnyProps>): ComponentType<AnyProps> => {
    const Throttled = (props: AnyProps) => {
      const [shown, setShown] = useState(throttling.leading === false ? undefined : props);
      const [showLater] = useState(() => throttle(setShown, wait, throttling));
      const lastRef = useRef<AnyProps>(undefined);
      useLayoutEffect(() => {
        const last = lastRef.current;
        lastRef.current = props;
        if (!last || shouldThrottle(props, last)) showLater(props);
        else {
          // What still waits is older.
          showLater.cancel();
          setShown(props);
        }
      }, [props, showLater]);
      useLayoutEffect(() => () => showLater.cancel(), [showLater]);
      return useMemo(() => shown && <View {...shown} />, [shown]);
    };
    return Object.assign(Throttled, omit(View, REACTS_OWN), { displayName: getDisplayName(View) });
  };
}
