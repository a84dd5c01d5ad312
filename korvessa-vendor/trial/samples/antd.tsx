/*
 * Shows a few antd controls with preset values, and a dialog that a button opens and its cancel
 * event closes.
 */
import { Button, DatePicker, Modal, Select, Tabs, TimePicker } from "korvessa-vendor/antd";
import moment from "korvessa-vendor/moment-timezone";
import { useState } from "korvessa-vendor/react";

const options = [{ value: "a", label: "First" }];
const items = [{ key: "1", label: "Tab", children: "Content" }];

export default function Kit() {
  const [isOpen, setOpen] = useState(false);
  // The date picker has to stay the first picker: the browser test reads 03/04/2026 from it. The
  // time picker shows 3:30 PM.
  return (
    <>
      <Button onClick={() => setOpen(true)}>Open</Button>
      <Modal open={isOpen} onCancel={() => setOpen(false)} title="Dialog" />
      <Select options={options} defaultValue="a" />
      <DatePicker defaultValue={moment("2026-03-04")} format="MM/DD/YYYY" />
      <TimePicker defaultValue={moment("2026-03-04T15:30")} format="h:mm A" />
      <Tabs items={items} />
    </>
  );
}
