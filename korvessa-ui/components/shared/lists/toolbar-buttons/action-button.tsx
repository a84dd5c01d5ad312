import { Icon } from "korvessa-ui/components/shared/icon";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = Readonly<{
  icon: string;
  /** The message's id in the community's own texts, and its usual text. */
  id: string;
  text: string;
  className?: string;
  disabled?: boolean;
  onClick: () => void;
}>;

/** One action of a list's toolbar. */
export const ActionButton = ({ icon, id, text, className, disabled, onClick }: Props) => (
  <button
    type="button"
    className={className ?? "toolbar_action-button button button--small button--slate"}
    disabled={disabled}
    onClick={onClick}
  >
    <Icon name={icon} />
    <span>
      <FormattedMessage id={id} defaultMessage={text} />
    </span>
  </button>
);
