/*
 * The channel is `domainStrategy`, while its lines begin with `[domain strategy]`.
 */
import { debugTo } from "./helpers";

export const logDomainStrategy = debugTo("domainStrategy", "[domain strategy]");
