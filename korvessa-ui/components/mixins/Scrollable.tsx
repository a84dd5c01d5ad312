import { getDisplayName } from "korvessa-vendor/composers";
import { Fragment, useEffect, useRef } from "korvessa-vendor/react";
import type { ComponentRef, ComponentType } from "korvessa-vendor/react";

type Scrolled = Readonly<{ scrolling?: boolean | undefined }>;

/** Brings the component's element into view when it appears with `scrolling`, and whenever `scrolling` turns true. */
export default function scrollable<Props extends Scrolled>(View: ComponentType<Props>): ComponentType<Props> {
  const Scrollable = (props: Props) => {
    const place = useRef<ComponentRef<typeof Fragment>>(null);
    const { scrolling } = props;
    useEffect(() => {
      const fragment = place.current;
      if (!scrolling || !fragment) return;
      // A fragment has no element of its own; the observer is told the one that stands there.
      const observer = new IntersectionObserver(([entry]) => {
        fragment.unobserveUsing(observer);
        entry?.target.scrollIntoView();
      });
      fragment.observeUsing(observer);
    }, [scrolling]);
    return (
      <Fragment ref={place}>
        <View {...props} />
      </Fragment>
    );
  };
  Scrollable.displayName = `Scrollable(${getDisplayName(View)})`;
  return Scrollable;
}
