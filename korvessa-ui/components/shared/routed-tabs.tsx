/*
 * Draws tabs without any state of their own: the open one is read from the last part of the
 * address in the store. Choosing a tab replaces the address, and the changed path then selects the
 * tab.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { useAppRouter } from "korvessa-ui/hooks/use-app-router";
import type { StoreState } from "korvessa-ui/store-state";
import { Suspense } from "korvessa-vendor/react";
import type { ComponentType, ReactNode } from "korvessa-vendor/react";
import { useSelector } from "korvessa-vendor/react-redux";

const Tabs = lazyPart(() => import("korvessa-ui/components/shared/kit/tabs"));

/**
 * A tab is looked up by its name in the record but written to the address by its key, so the two
 * must be equal.
 */
type Tab = Readonly<{ key: string; label: ReactNode; component: ComponentType }>;

type Props = Readonly<{
  /** By the last part of the address under which each is found. */
  tabs: Readonly<Record<string, Tab>>;
  className?: string | undefined;
}>;

/**
 * Empty parts are passed over, so "/booths/acme/leads/" still gives "leads".
 */
const selectLastSegment = ({ routing }: StoreState): string =>
  routing.locationBeforeTransitions?.pathname.split("/").findLast(Boolean) ?? "";

/** Tabs that have addresses: who comes back or follows a link finds the same one open. */
export function RoutedTabs({ tabs, className }: Props) {
  const appRouter = useAppRouter();
  const segment = useSelector(selectLastSegment);
  // Names that every object inherits, such as "constructor", do not count as tabs.
  const isTab = Object.hasOwn(tabs, segment);
  const active = isTab ? tabs[segment] : Object.values(tabs)[0];
  // From /booths/acme/leads the last part is dropped before the key is added; from /booths/acme
  // the key is only added.
  const open = (key: string): void =>
    void appRouter?.replace((at) => (isTab ? at.moveUp() : at).move(key).value);
  const items = Object.values(tabs).map(({ key, label, component: Content }) => ({
    key,
    label,
    children: key === active?.key && <Content />,
  }));
  return (
    <Suspense>
      <Tabs className={className} items={items} activeKey={active?.key} destroyOnHidden onChange={open} />
    </Suspense>
  );
}
