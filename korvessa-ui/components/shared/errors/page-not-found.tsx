import { AppLink } from "korvessa-ui/components/shared/app-link";
import { ErrorImage } from "korvessa-ui/components/shared/errors/error-image";

/** Answers an address that leads nowhere. */
export const PageNotFound = ({ isOffline = false }: Readonly<{ isOffline?: boolean }>) => (
  <section className="broken-link">
    <ErrorImage />
    <h1>404</h1>
    <h2>Ooops... Page not found</h2>
    {isOffline && <h3>Check your internet connection, you are probably offline.</h3>}
    <AppLink to="/" className="button button--primary">
      Home
    </AppLink>
  </section>
);
