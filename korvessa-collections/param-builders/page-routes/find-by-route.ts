import { type DocumentOf, schema } from "korvessa-platform/schema/schema";
import { always, paramBuilder } from "korvessa-utilities/lib/query-builder/query-builder";

export const findByRouteSchema = schema({ route: { type: String, optional: true } });

/** The route as it is stored, or one whose pattern fits: the requested text is only ever tested. */
export const findByRouteConverter = ({ route }: DocumentOf<typeof findByRouteSchema>) =>
  route
    ? always({
        $or: [{ route }, { $expr: { $regexMatch: { input: { $literal: route }, regex: "$regexRoute" } } }],
      })
    : {};

export default paramBuilder(findByRouteSchema, findByRouteConverter);
