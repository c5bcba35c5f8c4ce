export { LeadershipTeamPage } from '@/leadership/team/screens/LeadershipTeamPage';
