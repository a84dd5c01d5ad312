/*
 * Ties a component's scroll flag to its life on the page. Mounting registers the name, an action
 * raises the flag, the store passes it down as `scrolling`, and the update that follows lowers it
 * again. Unmounting removes the entry.
 */
import scrollable from "korvessa-ui/components/mixins/Scrollable";
import { destroy, initialize, scrollStop } from "korvessa-ui/composers/scroll-target/actions";
import { withReduxConnect } from "korvessa-ui/composers/with-redux-connect";
import type { StoreState } from "korvessa-ui/store-state";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { isApp } from "korvessa-utilities/lib/app/is-app";
import { Component } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

const creators = {
  scrollTargetInitialize: initialize,
  scrollTargetDestroy: destroy,
  scrollTargetScrollStop: scrollStop,
};

type Target = Readonly<{ scrolling: boolean } & typeof creators>;

/**
 * Lets a component be scrolled into view by its name, with the action `scrollStart`. The attendee app has nobody who
 * asks for it, so the component stays as it is there.
 */
export default function scrollTarget<Needed extends object = object>(
  options: Readonly<{ getName: (props: Needed) => string }>,
): Composer<Partial<Target>, Needed>;
export default function scrollTarget({ getName }: Readonly<{ getName: (props: object) => string }>) {
  return (View: ComponentType<Partial<Target>>): ComponentType<Partial<Target>> => {
    // The view is returned unwrapped, so it gets neither the flag nor the actions.
    if (isApp) return View;
    const Scrolled = scrollable(View);

    class ScrollTarget extends Component<Target> {
      override componentDidMount(): void {
        this.props.scrollTargetInitialize({ name: getName(this.props) });
      }

      /**
       * React updates children first, so the wrapped view has already received the raised flag
       * when it is lowered here. The next update finds it down and dispatches nothing.
       */
      override componentDidUpdate(): void {
        if (this.props.scrolling) this.props.scrollTargetScrollStop({ name: getName(this.props) });
      }

      override componentWillUnmount(): void {
        this.props.scrollTargetDestroy({ name: getName(this.props) });
      }

      override render() {
        return <Scrolled {...this.props} />;
      }
    }
    // Before mounting there is no entry yet, and the flag reads as false.
    return withReduxConnect(
      (state: StoreState, props: object) => ({
        scrolling: state.scrollTarget.get(getName(props))?.get("scrolling") ?? false,
      }),
      creators,
    )(ScrollTarget);
  };
}
