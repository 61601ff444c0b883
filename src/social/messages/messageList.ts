interface ListedMessage {
  id: string;
  /** ISO time. */
  createdAt: string;
}

const timeOf = ({ createdAt }: ListedMessage) => Date.parse(createdAt);

/** Both lists in one, oldest first; of two messages with the same id the one of `newer` stays. */
export function mergeChatMessages<Message extends ListedMessage>(
  older: readonly Message[],
  newer: readonly Message[],
): Message[] {
  const byId = new Map([...older, ...newer].map((message) => [message.id, message]));
  return [...byId.values()].sort((a, b) => timeOf(a) - timeOf(b));
}

export function keepLastMessages<Message>(messages: Message[], count: number): Message[] {
  return messages.length <= count ? messages : messages.slice(-count);
}

export interface MessageDay<Message> {
  /** Year, month and day on this device. */
  dateKey: string;
  messages: Message[];
}

function dateKeyOf(message: ListedMessage): string {
  const date = new Date(message.createdAt);
  return `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`;
}

/** Splits a sorted list into runs of the same day. */
export function groupMessagesByDate<Message extends ListedMessage>(
  messages: readonly Message[],
): MessageDay<Message>[] {
  const days: MessageDay<Message>[] = [];
  for (const message of messages) {
    const dateKey = dateKeyOf(message);
    const day = days.at(-1);
    if (day?.dateKey === dateKey) day.messages.push(message);
    else days.push({ dateKey, messages: [message] });
  }
  return days;
}
