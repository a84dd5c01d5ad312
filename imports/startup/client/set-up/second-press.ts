const CONTROLS = "a, button, [role=button], [role=menuitem], [role=tab]";

/** Within this time and distance, in milliseconds and pixels, two taps are one in a hurry. */
const HURRY = { time: 350, distance: 16 };

type Press = Readonly<{ control: Element; event: MouseEvent }>;

let last: Press | undefined;

/** Browsers count the clicks of a mouse. Not all of them count taps. */
function isSecond(event: MouseEvent, first: MouseEvent): boolean {
  if (event.detail > 1) return true;
  if (!("pointerType" in event) || event.pointerType !== "touch") return false;
  const distance = Math.hypot(event.clientX - first.clientX, event.clientY - first.clientY);
  return event.timeStamp - first.timeStamp < HURRY.time && distance < HURRY.distance;
}

/**
 * Whoever presses twice means what was there the first time. When that has gone, as a menu does or a line of a list, the
 * second press would reach whatever has taken its place.
 */
function keepToFirst(event: MouseEvent): void {
  const control = event.target instanceof Element ? event.target.closest(CONTROLS) : null;
  if (control && last && control !== last.control && isSecond(event, last.event)) {
    event.preventDefault();
    event.stopPropagation();
    return;
  }
  last = control ? { control, event } : undefined;
}

document.addEventListener("click", keepToFirst, { capture: true });
