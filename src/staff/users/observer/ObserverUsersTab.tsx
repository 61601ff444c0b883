/*
 * Shows the observers' list of users, with an edit dialog and a picture gallery over it. The list
 * and the edit state come from the tab, while the gallery's pictures are kept here. Rows and the
 * dialog open the gallery through the same function.
 */
import { useState } from 'react';
import { ImageGallery } from '#ui/gallery/ImageGallery.tsx';
import { ErrorNotice, ListNotice } from '../../lists/ListNotice.tsx';
import { RowList } from '../../lists/RowList.tsx';
import { UserRow, userRowHeight } from '../UserRow.tsx';
import { avatarUrlsOrDefault } from '../userTraits.ts';
import { ObserverUserEditDialog } from './ObserverUserEditDialog.tsx';
import type { ObserverUsersTabState } from './useObserverUsersTab.ts';

interface ObserverUsersTabProps {
  tab: ObserverUsersTabState;
}

export function ObserverUsersTab({ tab }: ObserverUsersTabProps) {
  // Null means the gallery is closed.
  const [pictures, setPictures] = useState<string[] | null>(null);
  // Passes on the result of `avatarUrlsOrDefault`, so a user without a picture can be clicked as
  // well.
  const showPictures = (avatarUrl: string | null) => setPictures(avatarUrlsOrDefault(avatarUrl));
  return (
    <>
      {tab.rows.length === 0 ? (
        <EmptyUsers tab={tab} />
      ) : (
        <RowList rows={tab.shown} rowHeight={userRowHeight} keyOf={(user) => user.id}>
          {(user) => (
            <UserRow
              user={user}
              menu={[{ label: 'ویرایش', onClick: () => tab.edit.open(user) }]}
              onPictureClick={() => showPictures(user.avatarUrl)}
            />
          )}
        </RowList>
      )}
      <ObserverUserEditDialog tab={tab} onPictureClick={showPictures} />
      {pictures && <ImageGallery images={pictures} onClose={() => setPictures(null)} />}
    </>
  );
}

function EmptyUsers({ tab }: { tab: ObserverUsersTabState }) {
  // Loading is tested before the error, so a retry on an empty list reads as loading. With rows
  // present this component is not rendered, and neither notice hides them.
  if (tab.isLoading) return <ListNotice text="Loading users..." />;
  return tab.error ? <ErrorNotice text={tab.error} /> : <ListNotice text="No users found." />;
}
