import { type ChatMessageModel, ChatMessageType } from '../data/chat_message.model';

interface ChatMessageWidgetProps {
  message: ChatMessageModel;
  isOutgoing: boolean;
  /** Of its sender's group. */
  isFirst: boolean;
  isLast: boolean;
}

/** A group reads as one block, with its point at the top on the sender's side. */
function cornersOf({ isOutgoing, isFirst, isLast }: ChatMessageWidgetProps) {
  const full = 16;
  const slight = 4;
  const top = isFirst ? 0 : slight;
  const bottom = isLast ? full : slight;
  const corners = isOutgoing ? [full, top, bottom, full] : [top, full, full, bottom];
  return corners.map((corner) => `calc(var(--unit) * ${corner})`).join(' ');
}

export function ChatMessageWidget(props: ChatMessageWidgetProps) {
  const { message, isOutgoing } = props;
  return (
    <div
      className={`mb-2 max-w-264 px-12 py-8 ${isOutgoing ? 'bg-main-blue/15' : 'bg-good-green/15'}`}
      style={{ borderRadius: cornersOf(props) }}
    >
      {message.type === ChatMessageType.message && (
        <p className="select-text whitespace-pre-wrap wrap-anywhere">{message.message}</p>
      )}
    </div>
  );
}
