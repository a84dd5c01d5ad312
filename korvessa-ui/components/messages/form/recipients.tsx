/*
 * Binds a select for several people to the recipientsIds field of the surrounding form, whose
 * length MessageForm checks before it allows sending.
 */
import { Field } from "korvessa-ui/components/forms/field";
import { PersonSelect } from "korvessa-ui/components/forms/formatted/labeled/person-select";
import { useCurrentUser } from "korvessa-ui/hooks/use-current-user";
import { useIntl } from "korvessa-vendor/react-intl";

type Props = Readonly<{
  className?: string | undefined;
  /** Who is chosen now. */
  recipientsIds?: readonly string[] | undefined;
  /**
   * Takes effect only once the current user has a personId; until then nobody is excluded.
   */
  excludeCurrentPerson?: boolean | undefined;
  tabIndex?: number | undefined;
  autoFocus?: boolean | undefined;
  onSelect?: ((personId: string | number) => void) | undefined;
}>;

/** Chooses to whom a message goes. */
export function Recipients({
  className,
  recipientsIds,
  excludeCurrentPerson,
  tabIndex,
  autoFocus,
  onSelect,
}: Props) {
  const { personId } = useCurrentUser();
  const { formatMessage } = useIntl();
  // The value and onSelect are added only when given, so that otherwise the field object has no
  // such keys. The ids are copied because the prop is a readonly array.
  return (
    <Field
      name="recipientsIds"
      component={PersonSelect}
      className={className}
      field={{
        mode: "multiple",
        placeholder: formatMessage({ id: "select.recipients", defaultMessage: "Select Recipients" }),
        defaultActiveFirstOption: false,
        showArrow: false,
        closesOnSelect: true,
        excludeIds: excludeCurrentPerson && personId ? [personId] : [],
        tabIndex,
        autoFocus,
        ...(onSelect && { onSelect }),
        ...(recipientsIds && { value: [...recipientsIds] }),
      }}
    />
  );
}
