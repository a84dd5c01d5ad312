import { schema as describe } from "korvessa-platform/schema/schema";
import { paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const schema = describe({});

export const converter = () => ({ sort: { orderableStatus: 1, updatedAt: -1 } });

/** Campaigns in the order of their status, whatever the terms say. */
export const sortByCampaign = paramBuilder(schema, converter);
