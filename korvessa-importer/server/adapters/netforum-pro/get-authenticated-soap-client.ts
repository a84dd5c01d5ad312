import { signInToSoap, type SoapAccess } from "korvessa-importer/server/adapters/common/token-header";
import type { Client } from "korvessa-vendor/soap";

/** Signs in; all calls of the client carry the token. */
export const getAuthenticatedSoapClient = (access: SoapAccess): Promise<Client> =>
  signInToSoap(
    access,
    (token, namespace) =>
      `<ns:AuthorizationToken xmlns:ns="${namespace}"><ns:Token>${token}</ns:Token></ns:AuthorizationToken>`,
  );
