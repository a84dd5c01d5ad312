import { useIntl } from "korvessa-vendor/react-intl";

type Props = Readonly<{
  className: string;
  /** What has to match, for screen readers. */
  label: string;
  isAny: boolean;
  disabled?: boolean;
  onChange: (isAny: boolean) => void;
}>;

/** Whether a record has to match all conditions, or any of them. */
export function MatchSwitch({ className, label, isAny, disabled = false, onChange }: Props) {
  const intl = useIntl();
  return (
    <div className={className} role="group" aria-label={label}>
      {[false, true].map((any) => (
        <button
          key={String(any)}
          type="button"
          className="sfs_combine-switch"
          aria-pressed={isAny === any}
          disabled={disabled}
          onClick={() => onChange(any)}
        >
          {any
            ? intl.formatMessage({ id: "match.any", defaultMessage: "Match any" })
            : intl.formatMessage({ id: "match.all", defaultMessage: "Match all" })}
        </button>
      ))}
    </div>
  );
}
