export { compile, match, parse, pathToRegexp, stringify } from "path-to-regexp";
export type { MatchFunction, MatchResult, ParamData, Path, PathFunction, TokenData } from "path-to-regexp";
