/*
 * Shows a spinner while loading and otherwise the label, where only null or undefined gives way to
 * the translated default and an empty string stays.
 */
import type { ReactNode } from "korvessa-vendor/react";
import { FormattedMessage } from "korvessa-vendor/react-intl";

type Props = Readonly<{ isLoading: boolean; label?: ReactNode }>;

/** What a button shows that loads more. */
export const LoadingContent = ({ isLoading, label }: Props) =>
  isLoading ? (
    <i className="far fa-circle-notch fa-spin" title="Loading" aria-busy="true" aria-live="polite" />
  ) : (
    (label ?? <FormattedMessage id="load.more" defaultMessage="Load more" />)
  );
