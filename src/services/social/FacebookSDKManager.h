#pragma once

#include "engine/phone/SocialNetwork.h"
#include "services/social/AsyncTask.h"
#include "services/social/GraphAnswer.h"

// The social network beyond the sign-in: the player's profile, friends, pictures, links and app requests. What it reads is
// kept in memory until Logout. It is independent of MVLoginService, which talks to the same network.
//
// Each operation is a task (AsyncTask.h) and calls back once, or never when it is cancelled. While the manager is disabled
// every operation fails at once.
class FacebookSDKManager {
 public:
  using ResultState = Social::ResultState;
  using Texts = std::vector<std::string>;
  using Pictures = Engine::Dictionary<std::string, Engine::Ref<Engine::Texture>>;  // by friend id
  using ResultCallback = Engine::Callback<void(bool success, ResultState)>;
  using PictureCallback = Engine::Callback<void(bool success, ResultState, Engine::Ref<Engine::Texture>)>;
  using PicturesCallback = Engine::Callback<void(bool success, std::optional<Pictures>)>;
  using InviteCallback = Engine::Callback<void(bool success, ResultState, std::shared_ptr<Social::InviteResult>)>;

  static FacebookSDKManager& GetInstance();

  void Enable() { mIsEnable = true; }
  void Disable() { mIsEnable = false; }
  bool IsEnable() const { return mIsEnable; }
  bool IsInitialized() const { return Engine::SocialNetwork::Current().isInitialised(); }
  bool IsLogined() const { return Engine::SocialNetwork::Current().isLoggedIn(); }

  const Social::Profile& GetProfile() const { return m_profile; }
  Social::Text Token() const { return mIsEnable ? mToken : std::nullopt; }
  const Texts& ValidPermissionList() const { return mValidPermissionList; }

  // Without permissions it asks for "public_profile", "email" and "user_friends".
  void Init(Engine::Callback<void()> callback);
  void Login(ResultCallback callback, std::optional<Texts> permissions);
  // Initialises, logs in and reads the whole profile, as far as that is needed. A failing profile step calls back twice:
  // with its own state, and then with STATE_ERROR like the other steps.
  void LoginAutomatically(ResultCallback callback, std::optional<Texts> permissions);
  void Logout();
  void ClearProfile();
  void TryGetToken();

  void UpdateUserProfile(ResultCallback callback, const Social::Fields& fields);
  void UpdateAllProfile(ResultCallback callback);
  void UpdateBaseProfile(ResultCallback callback);  // without friends and app requests
  void UpdateFriendsProfile(ResultCallback callback);
  void UpdateInviteRequest(ResultCallback callback);
  void UpdateFriendsProfileOnly(ResultCallback callback);
  void DeleteInviteRequest(const std::string& requestId, ResultCallback callback);

  void GetPictureByUserId(const std::string& userId, PictureCallback callback);
  void GetCurrentPicture(PictureCallback callback) { GetPictureByUserId("me", std::move(callback)); }
  // Reads the friends first when none are known. It succeeds when all pictures came; else it has those that did.
  void GetFriendsPicture(PicturesCallback callback);

  void ShareLink(const std::string& link, ResultCallback callback);
  // The filters count only without recipients.
  void Notify(const std::string& message, InviteCallback callback, std::optional<Texts> recipients,
              const std::string& title, const std::string& data, Texts filters);
  void NotifyGameFriends(const std::string& message, InviteCallback callback, std::optional<Texts> recipients,
                         const std::string& title, const std::string& data);
  void InviteFriends(const std::string& message, InviteCallback callback, std::optional<Texts> recipients,
                     const std::string& title, const std::string& data);

  void CancelAllTask() { Social::ITask::CancelAll(); }
  // Logs what is wrong with an answer.
  static ResultState IsSuccessfully(const std::optional<Engine::SocialAnswer>& answer);
  static Social::Text DecodePictureUrl(const JSONObject& picture) { return Social::DecodePictureUrl(picture); }

  static void Describe(Engine::TypeInfo<FacebookSDKManager>& type);

 private:
  using Task = std::shared_ptr<Social::ITask>;

  Task InitTask(Engine::Callback<void()> callback);
  Task LoginTask(ResultCallback callback, std::optional<Texts> permissions);
  Task GetProfileTask(ResultCallback callback, const Social::Fields& fields);
  void RequestFriendsPictures(const PicturesCallback& callback);
  // Requests the task, or fails at once when the manager is disabled.
  template <class... More>
  void Run(const Task& task, const Engine::Callback<void(bool, ResultState, More...)>& callback);

  bool mIsEnable = true;
  Social::Profile m_profile;
  Social::Text mToken;
  Texts mValidPermissionList;
};
