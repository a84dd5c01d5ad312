import { IncomingMessage } from "node:http";
import { Socket } from "node:net";
import { expect, test } from "vitest";
import { addressOf } from "korvessa-platform/client-address";

test.each([
  ["203.0.113.7", "203.0.113.7"],
  ["::ffff:203.0.113.7", "::ffff:203.0.113.7"],
  ["::1", "::1"],
  ["2001:db8:5:7:a:b:c:d", "2001:db8:5:7::"],
  ["2001:db8:5:7::1", "2001:db8:5:7::"],
  ["2001:db8:5:0:a:b:c:d", "2001:db8:5::"],
  ["2001:db8:5::1", "2001:db8:5::"],
])(
  "%s is counted as %s: nobody has an IPv6 network's billions of addresses to guess from",
  (remoteAddress, counted) => {
    const socket = Object.defineProperty(new Socket(), "remoteAddress", { value: remoteAddress });
    expect(addressOf(new IncomingMessage(socket))).toBe(counted);
  },
);
