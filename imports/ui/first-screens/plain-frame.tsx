import "imports/ui/first-screens/first-screens.css";
import { useEventColours } from "imports/ui/first-screens/event-colours";
import type { PropsWithChildren } from "korvessa-vendor/react";

/** What the plain screens have around them, within the event's own frame. */
export function PlainFrame({ children }: PropsWithChildren) {
  const colours = useEventColours();
  return (
    <div className="event" style={colours}>
      <main>{children}</main>
    </div>
  );
}

export default PlainFrame;
