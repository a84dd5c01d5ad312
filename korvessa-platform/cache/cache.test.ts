import { Cache } from "korvessa-platform/cache/cache";
import { checkTables } from "korvessa-platform/documents/check-tables";

checkTables(() => new Cache());
