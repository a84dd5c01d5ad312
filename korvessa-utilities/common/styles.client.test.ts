/*
 * Checks when a sheet is computed, reused or taken from what the server has rendered. The provided
 * computation records each setting it is called for, so the test can compare both the sheets and
 * the number of computations.
 */
import { computeStyleFromWidgetData, styleComputation } from "korvessa-utilities/common/styles";
import { styleContext } from "korvessa-utilities/common/styles-testing";
import { expect, test } from "vitest";

test("a widget is styled anew only when its style has changed, and not when the server has done it", () => {
  const computed: string[] = [];
  styleComputation.provide({
    getStyleSettingsByTypes: () => styleContext,
    // The new length of the list becomes the order, so the first computed sheet has 1 and the
    // second 2.
    computeJssStyles: ({ styleSetting }) => ({ section: { order: computed.push(styleSetting._id) } }),
    // The key joins the setting's id, the scope made of the theme and the time of the community's
    // style, and the setting's own time.
    findServerRendered: (key) => (key === "s-sent_GREENCON-1_1" ? { jssStyles: { sent: {} } } : undefined),
  });
  const community = {
    _id: "event",
    theme: styleContext.currentTheme,
    getGlobalStyleSetting: () => ({
      _id: "all",
      type: "Global",
      communityId: "event",
      updatedAt: new Date(1),
    }),
  };
  const sheetOf = (styleSettingId: string, time: number) =>
    computeStyleFromWidgetData({
      community,
      widgetConfigId: "hero",
      widgetConfigs: { hero: { _id: "hero", widgetType: "Hero", styleSettingId } },
      styleSettings: {
        [styleSettingId]: {
          _id: styleSettingId,
          type: "HeroWidget",
          communityId: "event",
          updatedAt: new Date(time),
        },
      },
    }).jssStyles;

  expect(sheetOf("sent", 1)).toEqual({ sent: {} });
  // Identity matters here: an equal sheet made a second time would fail.
  expect(sheetOf("own", 1)).toBe(sheetOf("own", 1));
  // The later time alone makes the style a new one, though nothing else in the setting differs.
  expect(sheetOf("own", 2)).toEqual({ section: { order: 2 } });
  // "sent" is not in the list, since its sheet came from the server; the two calls for "own" at
  // time 1 count once.
  expect(computed).toEqual(["own", "own"]);
});
