/*
 * Draws an alert with a picture, a title and a message; without a message its heading stays empty.
 */
import { ErrorImage } from "korvessa-ui/components/shared/errors/error-image";
import type { ReactNode } from "korvessa-vendor/react";

type Props = Readonly<{ title?: string; message?: ReactNode }>;

/** Stands for a page that has failed. */
export const GeneralFullPage = ({ title = "Ooops... something went wrong", message }: Props) => (
  <section className="broken-link" role="alert">
    <ErrorImage />
    <h2>{title}</h2>
    <h3>{message}</h3>
  </section>
);
