/** The route with one of its parameters filled: `interpolateRoute("/people/:personId", id, "personId")`. */
export const interpolateRoute = (route: string, value: string, parameter: string): string =>
  route.replace(/:(\w+)/g, (placeholder, name) => (name === parameter ? value : placeholder));

/** Whether a route holds parameters, and so stands for many paths. */
export const isInterpolatedRoute = (route: string): boolean => /:\w/.test(route);
