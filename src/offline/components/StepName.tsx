import { Fragment } from 'react';

/** A table's name that may wrap between its words on a narrow screen. */
export const StepName = ({ step }: { step: string }) =>
  step.split('_').map((word, index) => (
    <Fragment key={index}>
      {index > 0 && (
        <>
          _<wbr />
        </>
      )}
      {word}
    </Fragment>
  ));
