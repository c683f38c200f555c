/** The conversation with support, which a server keeps. */
export interface SupportChatRecord {
  /** Null before the first message. */
  conversation: { status: 'open' | 'closed' } | null;
  unread: number;
  /** Oldest first. */
  messages: {
    id: string;
    sender_type: 'staff' | 'user';
    sender_name: string;
    body: string | null;
    image_url: string | null;
    created_at: string;
  }[];
}
