/*
 * Shows received and sent friend requests in two sections, or a single note while there is nothing
 * to list. It holds no state: each button passes a request id to a callback from the parent, and
 * `isUpdatingRequest` tells which requests are being worked on. Rows of both sections share
 * `RequestRow` and differ in the person shown and the buttons given as children.
 */
import type { ReactNode } from 'react';
import { UserAvatar } from '#people/avatar/UserAvatar.tsx';
import { displayNameOf } from '#people/names.ts';
import type { PersonRecord } from '#rules/records/account.ts';
import type { FriendRequestRecord, NotificationRecord, SentFriendRequest } from '#rules/records/social.ts';
import { Button3D } from '#ui/buttons/Button3D.tsx';
import type { ButtonColor } from '#ui/palette.ts';
import { ListFailure, ListNote } from '#ui/panels/ListNote.tsx';
import { formatFaDateTime } from '#ui/text/dates.ts';
import { PresetText } from '#ui/text/PresetText.tsx';

type Answer = (requestId: string) => void;

interface FriendRequestsTabProps {
  /**
   * Each must carry a `friendRequest`, because the rows read its id without a check; `ChatList`
   * passes only pending ones.
   */
  incomingNotifications: readonly NotificationRecord[];
  outgoingRequests: readonly SentFriendRequest[];
  onAccept: Answer;
  onReject: Answer;
  onCancel: Answer;
  isUpdatingRequest: (requestId: string) => boolean;
  isLoading: boolean;
  isError: boolean;
  errorMessage?: string;
  onRetry: () => void;
}

export function FriendRequestsTab({
  incomingNotifications,
  outgoingRequests,
  onAccept,
  onReject,
  onCancel,
  isUpdatingRequest,
  isLoading,
  isError,
  errorMessage,
  onRetry,
}: FriendRequestsTabProps) {
  // Loading is tested before the error, and both before the empty case, so a parent that reports
  // either never gets the note about having no requests.
  if (isLoading) return <ListNote title="در حال بارگذاری درخواست‌های دوستی..." />;
  if (isError) {
    return (
      <ListFailure title="بارگذاری درخواست‌های دوستی ناموفق بود." message={errorMessage} onRetry={onRetry} />
    );
  }
  // The sum covers both lists: one sent request and no received one still shows the sent section.
  if (incomingNotifications.length + outgoingRequests.length === 0) {
    return (
      <ListNote
        title="درخواست دوستی جدیدی نداری"
        text="وقتی کسی برایت درخواست بفرستد، از این بخش می‌توانی آن را مدیریت کنی."
      />
    );
  }
  // Builds a button bound to one request. Accept and reject share the id, so while that request is
  // updating both turn into a disabled `...`.
  const button = (id: string, text: string, color: ButtonColor, answer: Answer) => {
    const isUpdating = isUpdatingRequest(id);
    return (
      <Button3D
        text={isUpdating ? '...' : text}
        color={color}
        height="36px"
        width={60}
        textClassName="text-base"
        disabled={isUpdating}
        onClick={() => answer(id)}
      />
    );
  };
  return (
    <>
      {incomingNotifications.length > 0 && (
        <RequestSection title="درخواست‌های دریافتی">
          {incomingNotifications.map(({ actor, friendRequest }) => (
            <RequestRow key={friendRequest.id} person={actor} request={friendRequest}>
              {button(friendRequest.id, 'قبول', 'green', onAccept)}
              {button(friendRequest.id, 'رد', 'red', onReject)}
            </RequestRow>
          ))}
        </RequestSection>
      )}
      {outgoingRequests.length > 0 && (
        <RequestSection title="درخواست‌های ارسالی">
          {outgoingRequests.map(({ receiver, request }) => (
            <RequestRow key={request.id} person={receiver} request={request}>
              {button(request.id, 'کنسل', 'black', onCancel)}
            </RequestRow>
          ))}
        </RequestSection>
      )}
    </>
  );
}

/**
 * Rendered only for a list with entries, so a heading never stands over an empty one.
 */
function RequestSection({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="mb-4">
      <PresetText as="h2" preset="outlinedWhite" className="mb-1.5 px-1 text-lg leading-7">
        {title}
      </PresetText>
      <ul className="flex flex-col gap-2">{children}</ul>
    </section>
  );
}

interface RequestRowProps {
  person: PersonRecord;
  request: FriendRequestRecord;
  /** Buttons. */
  children: ReactNode;
}

/**
 * The name is isolated in `bdi`, so a left-to-right name does not disturb the order of the text
 * around it.
 */
function RequestRow({ person, request, children }: RequestRowProps) {
  const name = displayNameOf(person);
  return (
    <li className="chat-row h-[90px]">
      <UserAvatar size="lg" avatarUrl={person.avatarUrl} userId={person.id} alt={name} />
      <span className="min-w-0 flex-1">
        <bdi className="line-clamp-2 text-right text-[15px] leading-5.5 font-extrabold wrap-anywhere">
          {name}
        </bdi>
        <time dateTime={request.createdAt} className="block text-xs font-medium text-ink/70">
          {formatFaDateTime(request.createdAt)}
        </time>
      </span>
      <span className="flex shrink-0 gap-1.5">{children}</span>
    </li>
  );
}
