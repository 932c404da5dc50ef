#pragma once

#include "engine/phone/SocialNetwork.h"
#include "services/social/AsyncTask.h"
#include "services/social/GraphAnswer.h"

// The social network beyond the sign-in: the player's profile, friends, pictures, links and app requests. What it reads
// is kept in memory until Logout. MVLoginService talks to the same network: a sign-in or logout there holds here, too,
// but leaves `Token` and the profile as they are until something is read.
//
// Each operation is a task (AsyncTask.h) and calls back once (LoginAutomatically perhaps twice), or never when it is
// cancelled. While the manager is disabled every operation fails at once.
class FacebookSDKManager {
 public:
  using ResultState = Social::ResultState;
  using Texts = std::vector<std::string>;
  using Pictures = Engine::Dictionary<std::string, Engine::Ref<Engine::Texture>>;  // by friend id
  using ResultCallback = Engine::Callback<void(bool success, ResultState)>;
  using PictureCallback = Engine::Callback<void(bool success, ResultState, Engine::Ref<Engine::Texture>)>;
  using PicturesCallback = Engine::Callback<void(bool success, std::optional<Pictures>)>;
  using InviteCallback = Engine::Callback<void(bool success, ResultState, std::shared_ptr<Social::InviteResult>)>;

  // The manager. A callback of the type `function` gets one array: {success, state, message}, and after InviteFriends
  // and NotifyGameFriends also the request's id and the recipients' ids.
  static FacebookSDKManager& GetInstance();

  // Lets the operations work again after Disable.
  void Enable() { mIsEnable = true; }
  // Lets every operation fail at once.
  void Disable() { mIsEnable = false; }
  // Whether operations work.
  bool IsEnable() const { return mIsEnable; }
  // The service is ready.
  bool IsInitialized() const { return Engine::SocialNetwork::Current().isInitialised(); }
  // The player has signed in.
  bool IsLogined() const { return Engine::SocialNetwork::Current().isLoggedIn(); }

  const Social::Profile& GetProfile() const { return m_profile; }
  // The token of the sign-in, or nil.
  Social::Text Token() const { return mIsEnable ? mToken : std::nullopt; }
  // What the player has allowed.
  const Texts& ValidPermissionList() const { return mValidPermissionList; }

  // Gets the service ready, and takes the token of an earlier sign-in.
  void Init(Engine::Callback<void()> callback);
  // Lets the player sign in and allow what `permissions` names; without them "public_profile", "email" and
  // "user_friends".
  void Login(ResultCallback callback, std::optional<Texts> permissions);
  // Initialises, logs in and reads the whole profile, as far as that is needed. A failing profile step calls back
  // twice: with its own state, and then with STATE_ERROR like the other steps.
  void LoginAutomatically(ResultCallback callback, std::optional<Texts> permissions);
  // Signs the player out and forgets what was read.
  void Logout();
  // Forgets what was read of the player.
  void ClearProfile();
  // Takes the token of an earlier sign-in, if there is one. What was read of another player is forgotten.
  void TryGetToken();

  // Reads these parts of the player's profile.
  void UpdateUserProfile(ResultCallback callback, const Social::Fields& fields);
  // Reads the player's profile with friends and requests.
  void UpdateAllProfile(ResultCallback callback);
  void UpdateBaseProfile(ResultCallback callback);  // without friends and app requests
  // Reads the player's friends who play the game, with the addresses of their pictures.
  void UpdateFriendsProfile(ResultCallback callback);
  // Reads the requests that friends have sent.
  void UpdateInviteRequest(ResultCallback callback);
  // The same as UpdateFriendsProfile, but leaves out friends whose entry lacks the first name or the picture.
  void UpdateFriendsProfileOnly(ResultCallback callback);
  // Deletes a request that a friend has sent.
  void DeleteInviteRequest(const std::string& requestId, ResultCallback callback);

  // Loads the picture of a player, as a texture.
  void GetPictureByUserId(const std::string& userId, PictureCallback callback);
  // Loads the player's own picture, as a texture.
  void GetCurrentPicture(PictureCallback callback) { GetPictureByUserId("me", std::move(callback)); }
  // Reads the friends first when none are known; when that fails, `values` is nil, else it has the pictures that came.
  // It succeeds when there are friends and no request for a picture has failed.
  void GetFriendsPicture(PicturesCallback callback);

  // Lets the player share a link.
  void ShareLink(const std::string& link, ResultCallback callback);
  // The filters count only without recipients.
  void Notify(const std::string& message, InviteCallback callback, std::optional<Texts> recipients,
              const std::string& title, const std::string& data, Texts filters);
  // Lets the player send a message to friends who play the game. Without recipients he picks them.
  void NotifyGameFriends(const std::string& message, InviteCallback callback, std::optional<Texts> recipients,
                         const std::string& title, const std::string& data);
  // Lets the player invite friends who don't play the game yet. Without recipients he picks them.
  void InviteFriends(const std::string& message, InviteCallback callback, std::optional<Texts> recipients,
                     const std::string& title, const std::string& data);

  // Calls off all operations; their callbacks don't run.
  void CancelAllTask() { Social::ITask::CancelAll(); }
  // Logs what is wrong with an answer.
  static ResultState IsSuccessfully(const std::optional<Engine::SocialAnswer>& answer);
  static Social::Text DecodePictureUrl(const JSONObject& picture) { return Social::DecodePictureUrl(picture); }

  static void Describe(Engine::TypeInfo<FacebookSDKManager>& type);

 private:
  using Task = std::shared_ptr<Social::ITask>;

  Task InitTask(Engine::Callback<void()> callback);
  Task LoginTask(ResultCallback callback, std::optional<Texts> permissions);
  // Asks the graph for a JSON object of the player's, which goes to `read`.
  Task GetReadingTask(const std::string& path, const char* failure, std::function<void(Social::GraphAnswer&)> read,
                      ResultCallback callback);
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
