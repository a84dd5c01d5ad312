/*
 * Shows a toolbar button that opens a dialog in which one thing is picked and then assigned. A
 * click first passes through useSelection, which warns instead when no row is selected. The
 * dialog's body comes from the caller as AssignConfirm and reports its pick through a callback;
 * the pick is kept here because the dialog's own confirm button depends on it. Confirming calls
 * assign and closes the dialog.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { ActionButton } from "korvessa-ui/components/shared/lists/toolbar-buttons/action-button";
import { useSelection } from "korvessa-ui/components/shared/lists/toolbar-buttons/use-selection";
import type { SelectionMeta } from "korvessa-ui/components/shared/search-filter-sort/search-filter-sort";
import { COLLECTIONS_NAMES } from "korvessa-utilities/constants/collections-names";
import { Suspense, useState } from "korvessa-vendor/react";
import type { ComponentType } from "korvessa-vendor/react";
import { useIntl } from "korvessa-vendor/react-intl";

const Modal = lazyPart(() => import("korvessa-ui/components/shared/kit/modal"));

/** The same id under both names: a poll is given to people, or people's records to a poll. */
export type Assignment = Readonly<{ entityId: string; surveyId: string; entityCollectionName: string }>;
type Assign = (assignment: Assignment) => void;

/**
 * The pick and the collection are held by AssignButton: the body reads them here and changes them
 * through the setters. onSelect and setSelectedId are given the same function.
 */
export type AssignConfirmProps = Readonly<{
  count: number;
  text: string;
  getSelectionMeta?: (() => SelectionMeta) | undefined;
  community?: unknown;
  assign: Assign;
  /** Whether the dialog is open. */
  confirm: boolean;
  selectedId: string | undefined;
  setSelectedId: (id: string | undefined) => void;
  /** The collection from which something is chosen. */
  openSelector: string;
  setOpenSelector: (collectionName: string) => void;
  onSelect: (id: string) => void;
}>;

type Props = Readonly<{
  collectionName?: string | undefined;
  community?: unknown;
  getSelectionMeta?: (() => SelectionMeta) | undefined;
  assign: Assign;
  AssignConfirm?: ComponentType<AssignConfirmProps> | undefined;
}>;

/** Gives a poll to what is selected in a list, or the selected polls to a meeting. */
export function AssignButton({ collectionName, community, getSelectionMeta, assign, AssignConfirm }: Props) {
  const intl = useIntl();
  const [isOpen, setIsOpen] = useState(false);
  // Unlike the pick, the collection is not reset when the dialog closes, so the next opening
  // starts from the one used last.
  const [openSelector, setOpenSelector] = useState<string>(COLLECTIONS_NAMES.MEETINGS);
  const [selectedId, setSelectedId] = useState<string>();
  const withSelection = useSelection("assign", getSelectionMeta);
  // Read at each render for the body of the dialog, with 0 and an empty text if there is no
  // getSelectionMeta. The click asks again on its own, inside useSelection.
  const { count = 0, text = "" } = getSelectionMeta?.() ?? {};
  // Returns a handler and changes nothing by itself, hence the double call in turn(false)(). The
  // pick is cleared both on opening and on closing, so the dialog begins with nothing picked and
  // its confirm button disabled.
  const turn = (open: boolean) => (): void => {
    setSelectedId(undefined);
    setIsOpen(open);
  };
  const confirm = (): void => {
    // The confirm button is disabled without a pick; this check also narrows selectedId to a
    // string for the call below.
    if (!selectedId) return;
    // With m1 picked among the meetings, entityId and surveyId are both m1 and
    // entityCollectionName is the collection of meetings.
    assign({ entityId: selectedId, surveyId: selectedId, entityCollectionName: openSelector });
    turn(false)();
  };
  // Affects just the button's wording: Assign in a list of polls, Assign Poll in another list or
  // without a collection name.
  const isOfPolls = collectionName === COLLECTIONS_NAMES.SURVEYS;
  const assignText = intl.formatMessage({ id: "assign", defaultMessage: "Assign" });
  return (
    <>
      <ActionButton
        icon="far fa-link"
        id={isOfPolls ? "assign" : "assign.poll"}
        text={isOfPolls ? "Assign" : "Assign Poll"}
        onClick={withSelection(() => AssignConfirm && turn(true)())}
      />
      {isOpen && AssignConfirm && (
        <Suspense>
          <Modal
            open
            title={intl.formatMessage({ id: "poll.assignment", defaultMessage: "Poll assignment" })}
            okText={assignText}
            okButtonProps={{ disabled: !selectedId }}
            cancelText={intl.formatMessage({ id: "cancel", defaultMessage: "Cancel" })}
            onOk={confirm}
            onCancel={turn(false)}
          >
            <AssignConfirm
              {...{ count, text, getSelectionMeta, community, assign }}
              confirm={isOpen}
              {...{ selectedId, setSelectedId, openSelector, setOpenSelector }}
              onSelect={setSelectedId}
            />
          </Modal>
        </Suspense>
      )}
    </>
  );
}
