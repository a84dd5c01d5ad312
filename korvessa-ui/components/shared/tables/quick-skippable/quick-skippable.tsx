import { shouldResetPaginableOnQuickSkip } from "korvessa-ui/components/paginable/reset-on-quick-skip";
import type { ResettingCommunity } from "korvessa-ui/components/paginable/reset-on-quick-skip";
import type { Composer } from "korvessa-ui/util/compose/composer";
import { Component } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";

type Props = Readonly<{
  /** How many records come before the one to which the list is to go; nothing while that is not known. */
  beforeCount?: number | undefined;
  filterCount?: number | undefined;
  community?: ResettingCommunity;
  skipTo?: unknown;
  onSkip?: ((skip: number) => void) | undefined;
}>;

/** Whether these properties say anew where the list is to go. */
const isQuickSkip = (next: Props, current: Props): boolean =>
  typeof next.beforeCount === "number" &&
  (next.beforeCount !== current.beforeCount || (next.skipTo != null && next.skipTo !== current.skipTo));

/**
 * Moves a list to a letter or a time: when it is known how many records come before it, the list skips them. With
 * `shouldBlock` the list is not drawn for that, but only when its new page is there.
 */
export default function quickSkippableTable(
  options?: Readonly<{ shouldBlock?: boolean }>,
): Composer<object, Props>;
export default function quickSkippableTable({
  shouldBlock = true,
}: Readonly<{ shouldBlock?: boolean }> = {}) {
  return (View: ComponentType<Props>): ComponentType<Props> =>
    class extends Component<Props> {
      static displayName = "QuickSkippableTable";

      /** The properties that were seen last, drawn or not. */
      #seen: Props = {};

      #finish(): void {
        const { beforeCount = 0, filterCount = 0, onSkip } = this.props;
        onSkip?.(beforeCount >= filterCount ? 0 : beforeCount);
      }

      override componentDidMount(): void {
        this.#seen = this.props;
        if (this.props.skipTo != null && typeof this.props.beforeCount === "number") this.#finish();
      }

      override shouldComponentUpdate(next: Props): boolean {
        if (!shouldBlock || !isQuickSkip(next, this.#seen)) return true;
        if (shouldResetPaginableOnQuickSkip(next.community)) return true;
        this.#seen = next;
        const { beforeCount = 0, filterCount = 0, onSkip } = next;
        // The store must not change while the page is being drawn.
        queueMicrotask(() => onSkip?.(beforeCount >= filterCount ? 0 : beforeCount));
        return false;
      }

      override componentDidUpdate(): void {
        const isNew = isQuickSkip(this.props, this.#seen);
        this.#seen = this.props;
        if (isNew) this.#finish();
      }

      override render() {
        return <View {...this.props} />;
      }
    };
}
