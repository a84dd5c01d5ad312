/**
 * The default export of a library in the older module form. Some loaders hand out the export itself, others
 * the module around it.
 */
export const defaultOf = <Export>(loaded: Export): Export => Reflect.get(Object(loaded), "default") ?? loaded;
