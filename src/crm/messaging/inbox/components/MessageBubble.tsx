/*
 * Draws one chat message with its time, and a date heading above it where a new day begins.
 * MessageBubble compares the message with its predecessor, so the caller must pass messages in
 * time order for the headings to fall correctly. Content then chooses the markup by message type
 * and asks useFileAddress for the address under which the stored file can be shown. Where there is
 * no address, each kind of media falls back to a text or a plain label.
 */
import { IconFile } from '@tabler/icons-react';
import { useState } from 'react';
import { formatLongDay, formatTime, todayKey } from '@/shared/dates';
import { type Message, useFileAddress } from '../data/messages';
import styles from './Inbox.module.css';

type Props = { message: Message; before: Message | undefined };

/**
 * Reduces a timestamp to its day, so that two messages can be compared without their time.
 */
const dayOf = ({ created_at }: Message) => todayKey(new Date(created_at));

/** One message; the first of a day stands under its date. */
export function MessageBubble({ message, before }: Props) {
  // Without a predecessor the heading is drawn as well. For messages of 3 March, 3 March and 4
  // March, the first and the third get one.
  const isNewDay = !before || dayOf(before) !== dayOf(message);
  return (
    <>
      {isNewDay && <p className={styles.day}>{formatLongDay(dayOf(message))}</p>}
      <div className={styles.bubble} data-own={message.is_from_contact ? undefined : true}>
        <Content message={message} />
        <time dateTime={message.created_at}>{formatTime(message.created_at)}</time>
      </div>
    </>
  );
}

/**
 * A media message without words may carry a placeholder as its content. That is held back here, so
 * '[Imagem]' does not stand under the picture it describes, while a real caption does.
 */
const caption = (content: string | null, placeholder: string) =>
  content && content !== placeholder && <div>{content}</div>;

function Content({ message: { message_type, content, media_url } }: { message: Message }) {
  // Called before the switch for all types, text included, since a hook may not depend on a
  // condition.
  const address = useFileAddress(media_url);
  // Set when the browser fails to load the picture, for instance because the address no longer
  // works. The text then replaces the image for as long as this bubble stays mounted.
  const [isBroken, setIsBroken] = useState(false);
  // Undefined means the address is still on its way; null or an empty one means there is none.
  // Pictures tell the two apart and show a waiting box first, whereas the other kinds show their
  // fallback in both cases.
  const isSigning = address === undefined;
  switch (message_type) {
    case 'image':
    case 'sticker': {
      const isSticker = message_type === 'sticker';
      return (
        <>
          {isSigning ? (
            <div className={styles.waiting} />
          ) : !address || isBroken ? (
            isSticker ? (
              '[Sticker]'
            ) : (
              '[Imagem não disponível]'
            )
          ) : isSticker ? (
            <img src={address} alt="Figurinha" width={120} onError={() => setIsBroken(true)} />
          ) : (
            <a href={address} target="_blank" rel="noopener noreferrer">
              <img src={address} alt={content || 'Imagem'} onError={() => setIsBroken(true)} />
            </a>
          )}
          {!isSticker && caption(content, '[Imagem]')}
        </>
      );
    }
    // The content serves as the file's name here. It is shown with or without an address; just the
    // link depends on one.
    case 'document': {
      const name = content === '[Documento]' ? 'Documento' : content;
      return address ? (
        <a href={address} target="_blank" rel="noopener noreferrer" className={styles.file}>
          <IconFile size={26} aria-hidden />
          <span>
            {name}
            <small>Clique para abrir</small>
          </span>
        </a>
      ) : (
        <span className={styles.file}>
          <IconFile size={26} aria-hidden />
          {name}
        </span>
      );
    }
    case 'audio':
      return address ? (
        // biome-ignore lint/a11y/useMediaCaption: nobody writes captions for what customers say
        <audio controls preload="metadata" src={address}>
          Seu navegador não suporta áudio.
        </audio>
      ) : (
        '[Áudio]'
      );
    case 'video':
      return (
        <>
          {address ? (
            // biome-ignore lint/a11y/useMediaCaption: nobody writes captions for what customers send
            <video controls preload="metadata" src={address}>
              Seu navegador não suporta vídeo.
            </video>
          ) : (
            '[Vídeo]'
          )}
          {caption(content, '[Vídeo]')}
        </>
      );
    // Plain text ends up here, and so does a type without a case of its own, which shows whatever
    // content it has.
    default:
      return content;
  }
}
