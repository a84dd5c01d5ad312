/** The route with one of its parameters filled: `interpolateRoute("/people/:personId", id, "personId")`. */
export const interpolateRoute = (route: string, value: string, parameter: string): string =>
  route.replace(/:(\w+)/g, (placeholder, name) => (name === parameter ? value : placeholder));

/** Whether a route holds parameters, and so stands for many paths. */
export const isInterpolatedRoute = (route: string): boolean => /:\w/.test(route);

/** Escapes only what would end or split a path's segment, so that a readable link stays readable. */
export const encodeSegment = (text: string): string => encodeURI(text).replace(/[/?#]/g, encodeURIComponent);

/** The name of the first parameter of a route. */
export const firstParameterOf = (route: string): string | undefined => /:(\w+)/.exec(route)?.[1];

/** A page is the same one with "/" behind its address. */
export const withoutLastSlash = (pathname: string): string => pathname.replace(/\/+$/, "") || "/";
