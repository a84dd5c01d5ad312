/*
 * Follows the open tab through a plain address, a reader's choice, a link to a message and an
 * unknown tab, and checks that a choice keeps the other parameters of the hash.
 */
import store from "imports/ui/store";
import { useOpenTab } from "korvessa-ui/hooks/use-open-tab";
import { push } from "korvessa-ui/router/actions";
import { openPage, settle } from "korvessa-ui/testing";
import { expect, test } from "vitest";

test("the address keeps which tab is open, and links open the one that they mean", () => {
  let tab: ReturnType<typeof useOpenTab> | undefined;
  const Tabs = () => {
    tab = useOpenTab(["about", "files", "chat"], ({ messageId }) => (messageId ? "chat" : undefined));
    return null;
  };
  const go = (address: string): void => settle(() => store.dispatch(push(address)));
  const { draw, close } = openPage(store);
  // Drawing nothing first removes the component, so its state is read from the address again, as
  // after coming back.
  const opened = (): string | undefined => {
    draw(null);
    draw(<Tabs />);
    return tab?.activeKey;
  };
  go("/organizations/o1#/?skip=5");
  expect(opened()).toBe("about");
  settle(() => tab?.onChange("files"));
  expect([tab?.activeKey, window.location.hash]).toEqual(["files", "#/?skip=5&tab=files"]);
  expect(opened()).toBe("files");
  go("/organizations/o1#/?messageId=m1");
  expect(tab?.activeKey).toBe("chat");
  go("/organizations/o1#/?tab=gone");
  expect(opened()).toBe("about");
  close();
});
