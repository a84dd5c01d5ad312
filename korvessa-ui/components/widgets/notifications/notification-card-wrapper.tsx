import type { FlashPayload } from "korvessa-ui/actions/flashes";
import type {} from "korvessa-ui/composers/with-app-router/with-app-router";
import { FLASH_ICONS, FLASH_SUCCESS } from "korvessa-utilities/constants/flashes";
import type { FlashType } from "korvessa-utilities/constants/flashes";

const isFlashType = (type: string): type is FlashType => type in FLASH_ICONS;

/** A flash or a notification as a card. */
export default function NotificationCardWrapper({ payload }: Readonly<{ payload: FlashPayload }>) {
  const { type = FLASH_SUCCESS, icon, title, message, description, actions = [], onClick } = payload;
  const heading = message || title;
  return (
    <>
      {/* The keyboard reaches the card through the notice around it. */}
      <div onClick={onClick} role="presentation" data-cy={type}>
        {heading && (
          <strong>
            <i className={icon || (isFlashType(type) ? FLASH_ICONS[type] : undefined)} aria-hidden />{" "}
            {heading}
          </strong>
        )}
        {description && <div>{description}</div>}
      </div>
      {actions.map((action) => (
        <button
          key={action.text}
          type="button"
          onClick={() => action.onClick({ appRouter: globalThis.appRouter })}
        >
          {action.text}
        </button>
      ))}
    </>
  );
}
