/** A class that others extend. Only here does TypeScript demand `any`: a mixin cannot know its base's arguments. */
export type ClassOf<Instance extends object> = new (...given: any[]) => Instance;

type AnyClass = ClassOf<object>;

/**
 * A class extended by mixins in their order: the last one is the outermost layer, which a call reaches first.
 * Each mixin takes the class beneath it, so one that needs the members of another says so by its type.
 */
export function mix<
  T0 extends AnyClass,
  T1 extends AnyClass = T0,
  T2 extends AnyClass = T1,
  T3 extends AnyClass = T2,
  T4 extends AnyClass = T3,
  T5 extends AnyClass = T4,
  T6 extends AnyClass = T5,
  T7 extends AnyClass = T6,
  T8 extends AnyClass = T7,
  T9 extends AnyClass = T8,
  T10 extends AnyClass = T9,
  T11 extends AnyClass = T10,
  T12 extends AnyClass = T11,
  T13 extends AnyClass = T12,
  T14 extends AnyClass = T13,
  T15 extends AnyClass = T14,
  T16 extends AnyClass = T15,
  T17 extends AnyClass = T16,
  T18 extends AnyClass = T17,
>(
  base: T0,
  m1?: (base: T0) => T1,
  m2?: (base: T1) => T2,
  m3?: (base: T2) => T3,
  m4?: (base: T3) => T4,
  m5?: (base: T4) => T5,
  m6?: (base: T5) => T6,
  m7?: (base: T6) => T7,
  m8?: (base: T7) => T8,
  m9?: (base: T8) => T9,
  m10?: (base: T9) => T10,
  m11?: (base: T10) => T11,
  m12?: (base: T11) => T12,
  m13?: (base: T12) => T13,
  m14?: (base: T13) => T14,
  m15?: (base: T14) => T15,
  m16?: (base: T15) => T16,
  m17?: (base: T16) => T17,
  m18?: (base: T17) => T18,
): T18;
export function mix(
  base: AnyClass,
  ...mixins: readonly (((base: AnyClass) => AnyClass) | undefined)[]
): AnyClass {
  return mixins.reduce((layer, mixin) => mixin?.(layer) ?? layer, base);
}
