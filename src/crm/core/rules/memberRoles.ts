/** Those who set up the company's CRM. */
export const isCrmAdminRole = (role: string | null) => role === 'owner' || role === 'admin';

/** They also keep its tags and quick replies. */
export const isCrmSupervisorRole = (role: string | null) => isCrmAdminRole(role) || role === 'supervisor';
