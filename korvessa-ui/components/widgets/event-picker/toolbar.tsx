/*
 * Puts two links, Upcoming and All, into the switch area of the shared list toolbar. The component
 * turns isUpcoming into the state of both links and hands them on as a function, getSwitchContent,
 * with Switch as the component that calls it.
 */
import { AppLink } from "korvessa-ui/components/shared/app-link";
import { Icon } from "korvessa-ui/components/shared/icon";
import type { SwitchProps, ToolbarProps } from "korvessa-ui/components/shared/lists/toolbar";
import { ListToolbar } from "korvessa-ui/containers/shared/lists/toolbar";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { getUrl } from "korvessa-utilities/constants/system-pages";

/**
 * The optional call gives undefined, and so no content, when no function is passed.
 */
const Switch = ({ getSwitchContent }: SwitchProps) => getSwitchContent?.();

type Props = ToolbarProps & Readonly<{ isUpcoming: boolean }>;

/** The toolbar of a list of events, with the way from those to come to all and back. */
export default function EventPickerToolbar({ isUpcoming, ...props }: Props) {
  // Both entries read the same flag, so exactly one is open: with isUpcoming false, All gets the
  // active class and aria-current.
  const pages = [
    { name: "Upcoming", icon: "fal fa-calendar-alt", to: getUrl("UPCOMING_EVENTS"), isOpen: isUpcoming },
    { name: "All", icon: "fal fa-calendar-check", to: getUrl("EVENTS"), isOpen: !isUpcoming },
  ];
  // The caller's props are spread first, so the values set after them win over any of the same
  // name.
  return (
    <ListToolbar
      {...props}
      collectionName={COLLECTIONS_NAMES.COMMUNITIES}
      showSwitch
      switchMods="m-size-l m-has-bg"
      SwitchControlsComponent={Switch}
      getSwitchContent={() => (
        <nav className="switch-link" aria-label="Which events">
          {pages.map(({ name, icon, to, isOpen }) => (
            <AppLink
              key={name}
              to={to}
              className={isOpen ? "active" : undefined}
              aria-current={isOpen ? "page" : undefined}
            >
              <Icon name={icon} /> {name}
            </AppLink>
          ))}
        </nav>
      )}
    />
  );
}
