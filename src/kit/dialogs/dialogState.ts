/** What every dialog of a subject takes besides its record; the frames of the kit take `opened` and `onClose`. */
export type DialogState = { open: boolean; onOpenChange: (open: boolean) => void };
