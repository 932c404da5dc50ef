#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/phone/Service.h"

// What only the phones of another maker have. Everywhere else it is missing, and says so.
namespace Engine {

// By what a player has signed in.
enum class CredentialKind : int32_t { None, AppleId, Other };
// Whether the player's sign-in still holds.
enum class CredentialState : int32_t { Revoked, Authorized, NotFound, Transferred };

// How a sign-in with Apple has ended.
struct AppleAnswer {
  // What went wrong, or empty after a success.
  std::string errorCode{}, error{};
  CredentialKind credential = CredentialKind::None;
  std::string userId{}, givenName{}, email{}, idToken{};

  static void Describe(TypeInfo<AppleAnswer>& type);
};

// Whether the player's sign-in still holds, or why that isn't known.
struct CredentialAnswer {
  std::string errorCode{}, error{};
  CredentialState state = CredentialState::NotFound;

  static void Describe(TypeInfo<CredentialAnswer>& type);
};

struct AppleSignIn : OutsideService<AppleSignIn> {
  ServiceOperation<bool()> isSupported{"AppleSignIn.isSupported"};
  // Asks for the full name and the e-mail address.
  ServiceOperation<void(const std::string& nonce, const Callback<void(AppleAnswer)>&)> logIn{"AppleSignIn.logIn"};
  ServiceOperation<void(const std::string& userId, const Callback<void(CredentialAnswer)>&)> askCredential{
      "AppleSignIn.askCredential"};

  ServiceEvent<std::string> revoked;
};

// The player as the game centre knows him.
struct LocalPlayer {
  std::string id{}, userName{};
  bool isAuthenticated = false;

  static void Describe(TypeInfo<LocalPlayer>& type);
};

struct GameCentre : OutsideService<GameCentre> {
  using Done = Callback<void(bool hasSucceeded)>;

  ServiceOperation<bool()> isActive{"GameCentre.isActive"};
  ServiceOperation<std::optional<LocalPlayer>()> localPlayer{"GameCentre.localPlayer"};
  ServiceOperation<void(const Callback<void(bool hasSucceeded, std::string error)>&)> authenticate{
      "GameCentre.authenticate"};
  ServiceOperation<void()> showLeaderboards{"GameCentre.showLeaderboards"};
  ServiceOperation<void()> showAchievements{"GameCentre.showAchievements"};
  ServiceOperation<void(const std::string& achievement, double percent, const Done&)> reportProgress{
      "GameCentre.reportProgress"};
  ServiceOperation<void(int64_t score, const std::string& leaderboard, const Done&)> reportScore{
      "GameCentre.reportScore"};
};

}  // namespace Engine
