/*
 * Checks that style modules are fetched on demand and can be read at once afterwards.
 */
import * as widgets from "korvessa-styles/styles/widgets";
import { bringStyles, findStyleModule } from "korvessa-styles/styles/widgets/on-demand";
import { expect, test } from "vitest";

test("the styles of each widget type come when they are asked for", async () => {
  // Has to run before bringStyles, since nothing is thrown once the module is there.
  expect(() => findStyleModule("HeroWidget")).toThrow(Promise);
  await bringStyles(Object.keys(widgets));
  expect(bringStyles(Object.keys(widgets))).toBeUndefined();
  for (const [type, module] of Object.entries(widgets)) expect(findStyleModule(type), type).toBe(module);
  expect(findStyleModule("CarouselWidget")).toBeUndefined();
});
