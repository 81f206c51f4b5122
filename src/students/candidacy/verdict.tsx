import type { TestCandidacy } from '../../managers/StudentsManager';
import './verdict.css';

const MALE = 0;

/** Says whether the student may take the driving test, addressed by the student's gender. */
export function drawVerdict(candidacy: TestCandidacy, gender = MALE): Node {
  const isCandidate = Object.values(candidacy).every(Boolean);
  const [yes, no] =
    gender === MALE
      ? ['התלמיד מועמד לטסט', 'התלמיד אינו רשאי לגשת לטסט']
      : ['התלמידה מועמדת לטסט', 'התלמידה אינה רשאית לגשת לטסט'];
  return <b class={isCandidate ? 'test-verdict candidate' : 'test-verdict'}>{isCandidate ? yes : no}</b>;
}
