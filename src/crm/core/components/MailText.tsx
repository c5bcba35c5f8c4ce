/** An address that is too long for its place breaks behind the @, not within a word. */
export function MailText({ email }: { email: string }) {
  const [name, ...host] = email.split('@');
  return (
    <>
      {name}
      {host.length > 0 && (
        <>
          @<wbr />
          {host.join('@')}
        </>
      )}
    </>
  );
}
