#pragma once

#include <optional>

// What the player must be shown about his data at this start.
namespace Startup {

struct ConsentFacts {
  bool cmpSwitch = false;  // the operators want the consent dialog on this platform
  bool hasShownCmp = false;
  bool isExpired = false;
  bool isForcedByTester = false;
  bool hasShownNotice = false;
  // Empty when the ad-mediation service has not started in time. The player then counts as inside the region.
  std::optional<bool> isInEu = {};

  bool IsDialogDue() const { return cmpSwitch && (!hasShownCmp || isExpired); }
  // Also what follows a dialog that was skipped or has failed.
  bool IsNoticeDue() const { return !hasShownNotice && !hasShownCmp; }
};

// A plain Dialog leaves it to the consent service whether anything is shown.
enum class ConsentPrompt { Nothing, Notice, Dialog, ForcedDialog };

inline ConsentPrompt DecideConsent(const ConsentFacts& facts) {
  if (facts.cmpSwitch && facts.isForcedByTester) return ConsentPrompt::ForcedDialog;
  if (facts.IsDialogDue() && !facts.isInEu) return ConsentPrompt::Dialog;
  if (facts.IsDialogDue() && *facts.isInEu) return ConsentPrompt::ForcedDialog;
  return facts.IsNoticeDue() ? ConsentPrompt::Notice : ConsentPrompt::Nothing;
}

}  // namespace Startup
