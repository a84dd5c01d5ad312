export { excludeKorvessaAdmin } from "./exclude-korvessa-admin";
