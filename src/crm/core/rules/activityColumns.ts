export const activityColumns = <Form extends { description: string; due_date: string }>(form: Form) => ({
  ...form,
  description: form.description || null,
  // The moment meant here, whatever the server's clock says.
  due_date: form.due_date ? new Date(form.due_date).toISOString() : null,
});
