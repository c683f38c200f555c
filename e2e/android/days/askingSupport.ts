import { find, pickPicture, press, type } from '../host/phone';
import { replies } from '../host/replies';
import { startShop } from '../shop';

const ANSWER = 'It is mended.';

/** A shop on its own device asks support with a picture, at first without a connection, and reads the answer. */
export default async function askingSupport(): Promise<void> {
  await startShop();
  await press('Chat with support');
  await find('Connect to the internet to chat with Quorvel Support.');
  replies['/support/chat'] = [200, { conversation: null, unread: 0, messages: [] }];
  await press('Retry');
  await find('Chat with Quorvel Support');

  await type('Message', 'The total looks wrong.');
  pickPicture();
  await press('Attach an image');
  await find('Remove image');
  await press('Send message');
  await find('Message not sent');
  const created_at = new Date().toISOString();
  const asked = { id: 1, sender_type: 'user', body: 'The total looks wrong.', image_url: '/storage/1.png', created_at };
  const answered = { id: 2, sender_type: 'staff', sender_name: 'Joy', body: ANSWER, created_at };
  replies['/support/chat/messages'] = [201, {}];
  replies['/support/chat/read'] = [200, {}];
  replies['/support/chat'] = [200, { conversation: { status: 'closed' }, unread: 1, messages: [asked, answered] }];
  await press('Send message');
  await find(ANSWER);
  await find('This conversation was marked resolved. Send a message to reopen it.');
  await press('Open image');
  await press('Close image');
  await find(ANSWER);
}
