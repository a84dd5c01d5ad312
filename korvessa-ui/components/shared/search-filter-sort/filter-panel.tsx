/*
 * Lays out the lines in which a list's attributes are filtered and sorted, then the switch for how
 * filters combine and the buttons that reset or leave. It keeps no state: terms and sorts come
 * from `state`, the open filter from the parent through `opened` and `setOpened`. A change in a
 * line is handed to `state.filter` or `state.toggleSort` at once, so Apply submits nothing itself
 * and, like Hide, calls `onClose`. The switch speaks of "any" where the state speaks of
 * "combined", hence the negation both on the way in and on the way out.
 */
import type { ListAttribute, MappedAttribute } from "korvessa-ui/components/shared/lists/attributes-helpers";
import { MatchSwitch } from "korvessa-ui/components/shared/lists/match-switch";
import { AttributeSearchFilterSort } from "korvessa-ui/components/shared/search-filter-sort/attribute";
import type { TermsState } from "korvessa-ui/components/shared/search-filter-sort/use-terms";
import { OfflineContext } from "korvessa-ui/contexts/offline";
import { useContext } from "korvessa-vendor/react";
import type { Ref } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

type Props = Readonly<{
  /**
   * Put on the root element, which has tabIndex -1 so that the parent can move the focus there by
   * code without adding a Tab stop.
   */
  ref: Ref<HTMLDivElement>;
  label: string;
  /**
   * With exactly one attribute its filter is always open, as there is nothing to choose between.
   */
  attributes: readonly ListAttribute[];
  state: TermsState;
  /** Whether there is a text or a filter to reset. */
  hasTerms: boolean;
  /** The attribute whose filter is open. */
  opened: MappedAttribute | undefined;
  setOpened: (attribute: MappedAttribute | undefined) => void;
  onClose: () => void;
}>;

/** The filters and sorts of a list, one for each of its attributes. */
export function FilterPanel({ ref, label, attributes, state, hasTerms, opened, setOpened, onClose }: Props) {
  const intl = useIntl();
  // The context's value is truthy while there is a connection, whatever its name suggests; a falsy
  // one shows the offline notice.
  const isConnected = useContext(OfflineContext);
  return (
    <div ref={ref} className="sfs" role="group" aria-label={label} tabIndex={-1}>
      {!isConnected && (
        <p className="sfs_offline">
          {intl.formatMessage({
            id: "search.offline",
            defaultMessage: "You are offline: only what is on this device is searched.",
          })}
        </p>
      )}
      <ul className="sfs_list">
        {attributes.map((attribute) => (
          <AttributeSearchFilterSort
            key={attribute._id || attribute.name}
            attribute={attribute}
            searchBy={state.terms}
            sorts={state.sorts}
            openFilterAttribute={opened}
            isAlwaysOpened={attributes.length === 1}
            doOpen={setOpened}
            doClose={() => setOpened(undefined)}
            doDone={onClose}
            onChange={state.filter}
            onToggleSort={state.toggleSort}
          />
        ))}
      </ul>
      {state.isCombinable && (
        <MatchSwitch
          className="sfs_combine"
          label="Which filters must match"
          isAny={!state.areCombined}
          onChange={(isAny) => state.combine(!isAny)}
        />
      )}
      <div className="sfs_actions">
        <button
          type="button"
          className="button m-tertiary m-small sfs_reset"
          disabled={!hasTerms}
          onClick={state.reset}
        >
          {intl.formatMessage({ id: "reset", defaultMessage: "Reset" })}
        </button>
        <button type="button" className="button m-small sfs_apply" onClick={onClose}>
          {intl.formatMessage({ id: "apply", defaultMessage: "Apply" })}
        </button>
        <button type="button" className="button m-outline m-small sfs_hide" onClick={onClose}>
          {intl.formatMessage({ id: "hide", defaultMessage: "Hide" })}
        </button>
      </div>
    </div>
  );
}
