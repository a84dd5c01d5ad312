import type { Behaviors } from "korvessa-ui/composers/paginable/behaviors";
import { DIRECTION_TYPES_VALUES } from "korvessa-ui/composers/paginable/constants";
import type { ElementName, ElementRefs } from "korvessa-ui/composers/paginable/element-refs";
import type { ElementFactory } from "korvessa-ui/composers/paginable/elements";
import type { CommonManager } from "korvessa-ui/composers/paginable/manager";
import type { Movements } from "korvessa-ui/composers/paginable/movements";
import * as names from "korvessa-ui/composers/paginable/names";

type Parts = Readonly<{
  refs: ElementRefs;
  elements: ElementFactory;
  movements: Movements;
  behaviors: Behaviors;
  /** The types of the list's elements, and the names of its own operations. */
  types: readonly string[];
  behaviorNames: readonly string[];
}>;

/** Adds to what every list can do the members that carry the names of this list's elements and operations. */
export function buildManager(
  common: CommonManager,
  { refs, elements, movements, behaviors, types, behaviorNames }: Parts,
): CommonManager {
  const members: readonly (readonly [string, unknown])[] = [
    ...types.flatMap((type) => [
      [names.createComponentName(type), elements.element(type)] as const,
      [names.createRefBuilderName(type), refs.build.bind(refs, type)] as const,
      [names.createRefGetterName(type), refs.get.bind(refs, type)] as const,
      [
        names.createScrollToName(type),
        (element?: ElementName) => movements.toElement(type, element),
      ] as const,
    ]),
    // The loaders at the list's ends take the place of plain elements of the same name.
    ...DIRECTION_TYPES_VALUES.map(
      (direction) => [names.createLoaderComponentName(direction), elements.loader(direction)] as const,
    ),
    ...behaviorNames.map((name) => [name, (argument: unknown) => behaviors.run(name, argument)] as const),
  ];
  return Object.assign(Object.fromEntries(members), common);
}
