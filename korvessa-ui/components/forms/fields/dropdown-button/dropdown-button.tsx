/*
 * Draws a main button and, if there are further actions, a toggle that opens a list of them. All
 * actions go through `draw`, which puts a confirmation around those that need one, and end in
 * `perform`, which reports the action and closes the list. The pop-over is loaded apart; the open
 * state lives in the component itself, so it outlasts the change from the fallback to the
 * pop-over.
 */
import { lazyPart } from "korvessa-ui/components/shared/kit/lazy-part";
import { BUTTON_ROLE } from "korvessa-ui/components/shared/button-role";
import { ConfirmAction } from "korvessa-ui/components/shared/confirm-action";
import type { ActionProps } from "korvessa-ui/components/shared/confirm-action";
import { Icon } from "korvessa-ui/components/shared/icon";
import { styleNameDefault } from "korvessa-ui/composers/style-names/style-name-default";
import type { AppDispatch } from "korvessa-ui/store-state";
import { clsx } from "korvessa-vendor/clsx";
import { Suspense, useRef, useState } from "korvessa-vendor/react";
import type { ComponentType, MouseEvent } from "korvessa-vendor/react";

const Popover = lazyPart(() => import("korvessa-ui/components/shared/kit/popover"));

const MainAction = ({ actionText, onClick }: ActionProps) => (
  <button type="button" className="button" onClick={onClick}>
    {actionText}
  </button>
);

const FurtherAction = ({ actionText, onClick }: ActionProps) => (
  <a {...BUTTON_ROLE} onClick={onClick}>
    {actionText}
  </a>
);

type Props = Readonly<{
  /** The main action, which the button shows. */
  title: string;
  /**
   * The text of an action is what is shown, the React key and what `onClick` gets, so each may
   * occur only once in the list.
   */
  additionalActions?: readonly string[];
  /** Those that are only done after asking. */
  actionsAskConfirmation?: readonly string[];
  dispatch: AppDispatch;
  /**
   * The event is missing for an action that was confirmed first.
   */
  onClick?: ((action: string, event?: MouseEvent) => void) | undefined;
  alignment?: string;
}>;

/** A button with a list of further actions beside it. */
function DropdownButton({
  title,
  additionalActions = [],
  actionsAskConfirmation = [],
  dispatch,
  onClick,
  alignment = "right",
}: Props) {
  const [isOpen, setIsOpen] = useState(false);
  // Leads to the first link of the list, which gets the focus once the list has opened.
  const list = useRef<HTMLUListElement>(null);

  const perform = (action: string, event?: MouseEvent): void => {
    // A click on an action does not go on to handlers around the button, nor does it have its
    // default effect. After a confirmation there is no event left to stop.
    event?.stopPropagation();
    event?.preventDefault();
    onClick?.(action, event);
    setIsOpen(false);
  };
  // Serves the main action and the further ones alike: the component passed in decides whether it
  // looks like a button or a link. The main action, too, asks first if its title is among
  // `actionsAskConfirmation`.
  const draw = (action: string, Action: ComponentType<ActionProps>) =>
    actionsAskConfirmation.includes(action) ? (
      <ConfirmAction
        ActionComponent={Action}
        actionText={action}
        dispatch={dispatch}
        onAction={() => perform(action)}
      >
        Are you sure you want to delete this?
      </ConfirmAction>
    ) : (
      <Action actionText={action} styleName={styleNameDefault} onClick={(event) => perform(action, event)} />
    );

  // Used twice. As the fallback it gets a handler and switches the state itself; inside the
  // pop-over it gets none, because the kit's click trigger reports through `onOpenChange`, and a
  // second switch would undo the first.
  const drawToggle = (onPress?: () => void) => (
    <a
      {...BUTTON_ROLE}
      className="button-dropdown_toggle"
      aria-label="More actions"
      aria-haspopup
      aria-expanded={isOpen}
      onClick={(event) => {
        // Keeps the click from handlers around the button, for instance of a row that it stands
        // in.
        event.stopPropagation();
        onPress?.();
      }}
    >
      <Icon name="far fa-chevron-down" />
    </a>
  );
  return (
    <div className={clsx("button-dropdown m-medium", alignment)}>
      {draw(title, MainAction)}
      {additionalActions.length > 0 && (
        // The list of whoever is faster than the pop-over opens with it.
        <Suspense fallback={drawToggle(() => setIsOpen(!isOpen))}>
          <Popover
            open={isOpen}
            onOpenChange={setIsOpen}
            // Whoever opens the list with the keyboard goes on in it.
            afterOpenChange={(open) => open && list.current?.querySelector("a")?.focus()}
            trigger="click"
            placement="bottomRight"
            content={
              <ul ref={list} className="popover-actions_list">
                {additionalActions.map((action) => (
                  <li key={action}>{draw(action, FurtherAction)}</li>
                ))}
              </ul>
            }
          >
            {drawToggle()}
          </Popover>
        </Suspense>
      )}
    </div>
  );
}

export default DropdownButton;
