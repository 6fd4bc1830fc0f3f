/*
 * Lays out the buttons, tabs, badge and counts as labelled specimens with fixed content, to
 * compare their looks by eye. The looks of StyledButton run through one list, so a name added
 * there gets the same four states as the others.
 */
import { Specimen } from '../../gallery/Specimen.tsx';
import { Badge } from '../misc/Badge.tsx';
import { CountIndicator } from '../misc/CountIndicator.tsx';
import { Tab } from '../tabs/Tab.tsx';
import { Tabs } from '../tabs/Tabs.tsx';
import { AnchorButton } from './AnchorButton.tsx';
import { LinkButton } from './LinkButton.tsx';
import { PillButton } from './PillButton.tsx';
import { StyledButton } from './StyledButton.tsx';

/**
 * The busy button is disabled as well, because busy by itself adds only the spinner, a class and
 * aria-busy, and does not block clicks. The anchor borrows the StyledButton class, and its
 * fragment address passes toSafeHref as a relative one. Tabs takes a function as its child, which
 * builds the panel from a tab id.
 */
export const Buttons = () => (
  <>
    {['primary', 'secondary', 'outlined', 'danger'].map((look) => (
      <Specimen key={look} label={look}>
        <StyledButton className={look}>Save</StyledButton>
        <StyledButton className={look} disabled>
          Disabled
        </StyledButton>
        <StyledButton className={look} disabled busy>
          Save
        </StyledButton>
        <StyledButton className={`${look} thin`}>Thin</StyledButton>
      </Specimen>
    ))}
    <Specimen label="Links and pills">
      <LinkButton>Sign up now</LinkButton>
      <LinkButton className="secondary">Forgot your password?</LinkButton>
      <LinkButton disabled>Disabled</LinkButton>
      <PillButton>Today</PillButton>
      <AnchorButton className="StyledButton" href="#Buttons">
        Anchor
      </AnchorButton>
    </Specimen>
    <Specimen label="Tabs, badge and counts" stacked>
      <Tabs
        initialActiveTab="colour"
        tabs={[
          <Tab key="colour" tabId="colour">
            Colour
          </Tab>,
          <Tab key="pattern" tabId="pattern" disabled>
            Pattern
          </Tab>,
          <Tab key="background" tabId="background">
            Background
          </Tab>,
        ]}
      >
        {(tabId) => (
          <p>
            The {tabId} panel <CountIndicator count={4} /> <Badge>Owner</Badge> <CountIndicator count={3} badge />
          </p>
        )}
      </Tabs>
    </Specimen>
  </>
);
