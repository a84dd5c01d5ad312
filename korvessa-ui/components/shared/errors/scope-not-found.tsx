import { ErrorImage } from "korvessa-ui/components/shared/errors/error-image";

/** Takes the application's place when the server knows no site at this address. */
export const ScopeNotFound = () => (
  <section className="broken-link">
    <ErrorImage />
    <h1>404</h1>
    <h2>Ooops... Site not found</h2>
  </section>
);
