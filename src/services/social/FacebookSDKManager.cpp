/*
 * Turns the operations on the social network into tasks, each pairing a call to the network with a
 * handler for its answer. Run requests such a task, or fails it at once while the manager is
 * disabled. IsSuccessfully makes a ResultState of a network answer; the handler then logs a
 * failure, tells the user and returns the result that an executor goes by. TryGetToken settles
 * whose profile is kept, so a reading task calls it before asking and again before storing.
 * Signing in automatically runs tasks in series, loading friends' pictures runs them all at once.
 */
#include "services/social/FacebookSDKManager.h"

#include "engine/device/Log.h"
#include "engine/values/TypeInfo.h"

using Engine::GraphMethod;
using Engine::SocialNetwork;
using Social::Fields;
using Social::TellUser;

namespace {

using NetworkAnswer = std::optional<Engine::SocialAnswer>;
using NetworkTask = Social::AsyncTask<NetworkAnswer>;
using StartCall = std::function<void(const NetworkTask::Done&)>;
using SocialState = Social::ResultState;

SocialState ErrorState() {
  return {SocialState::STATE_ERROR};
}

// Only makes the call ready; nothing is sent until the task is requested. The path is owned by the
// returned function, because that outlives the caller's string.
StartCall AskGraph(GraphMethod method, std::string path) {
  return [method, path = std::move(path)](const NetworkTask::Done& done) {
    SocialNetwork::Current().askGraph(method, path, done);
  };
}

// An answer to a request for a picture fails without one.
SocialState ClassifyPicture(const NetworkAnswer& answer) {
  const SocialState state = FacebookSDKManager::IsSuccessfully(answer);
  // A normal state implies that there is an answer, so the order of the two tests keeps a null
  // answer from being dereferenced.
  return state.IsNormal() && !answer->picture ? ErrorState() : state;
}

// `tell` gets the answer and its state. A failure is logged before that, with its state between the two texts.
std::shared_ptr<Social::ITask> MakeNetworkTask(
    StartCall start, const char* failure, std::function<void(const NetworkAnswer&, const SocialState&)> tell,
    const char* beforeMessage = " , message : ",
    SocialState (*classify)(const NetworkAnswer&) = &FacebookSDKManager::IsSuccessfully) {
  // The two texts are captured as bare pointers and read when the answer comes, so callers have to
  // pass string literals or others that live as long.
  return std::make_shared<NetworkTask>(std::move(start), [=](const NetworkAnswer& answer) {
    const SocialState state = classify(answer);
    if (!state.IsNormal()) {
      Engine::Log::Error(failure + state.ToString() + beforeMessage + Social::MaskAnswer(state.Message));
    }
    tell(answer, state);
    // The user hears of the outcome through `tell`, an executor only through this value.
    return state.IsNormal();
  });
}

auto TellingState(FacebookSDKManager::ResultCallback callback) {
  return [callback = std::move(callback)](const NetworkAnswer&, const SocialState& state) {
    TellUser(callback, state.IsNormal(), state);
  };
}

std::shared_ptr<Social::ITask> GetUserPictureTask(const std::string& userId,
                                                  FacebookSDKManager::PictureCallback callback) {
  const auto tell = [callback](const NetworkAnswer& answer, const SocialState& state) {
    // The answer is null for STATE_RESULT_IS_NULL, and the user then gets a null picture.
    TellUser(callback, state.IsNormal(), state, answer ? answer->picture : nullptr);
  };
  return MakeNetworkTask(AskGraph(GraphMethod::Get, "/" + userId + "/picture"),
                         "FacebookSDKManager : get user picture failed , state : ", tell,
                         " , message : ", &ClassifyPicture);
}

}  // namespace

FacebookSDKManager& FacebookSDKManager::GetInstance() {
  struct Single {
    FacebookSDKManager sInstance;
  };
  return Engine::FreshState<Single>().sInstance;
}

// The first matching case wins, so the order counts: an answer with both an error and the
// cancelled mark is STATE_ERROR, and a cancelled one without text is STATE_CANCELLED, not
// STATE_EMPTY_RESPONSE. Of these states only STATE_ERROR for an error response carries a message.
Social::ResultState FacebookSDKManager::IsSuccessfully(const NetworkAnswer& answer) {
  if (!answer) {
    Engine::Log::Error("FacebookSDKManager: result is null");
    return {ResultState::STATE_RESULT_IS_NULL};
  }
  if (!answer->error.empty()) {
    Engine::Log::Error("FacebookSDKManager : error response : " + Social::MaskAnswer(answer->error));
    return {ResultState::STATE_ERROR, answer->error};
  }
  if (answer->isCancelled) {
    Engine::Log::Warning("FacebookSDKManager : canceled , response : " +
                         (answer->text.empty() ? "null" : Social::MaskAnswer(answer->text)));
    return {ResultState::STATE_CANCELLED};
  }
  if (answer->text.empty()) {
    Engine::Log::Error("FacebookSDKManager : empty response");
    return {ResultState::STATE_EMPTY_RESPONSE};
  }
  return {ResultState::STATE_NORMAL};
}

template <class... More>
void FacebookSDKManager::Run(const Task& task, const Engine::Callback<void(bool, ResultState, More...)>& callback) {
  // The task has been built by now, but a disabled manager drops it unrequested, so the callback
  // is run from one side only. `More()` fills the remaining arguments with empty values, such as a
  // null picture for a PictureCallback.
  mIsEnable ? task->Request() : callback(false, ErrorState(), More()...);
}

// ---- Logging in ----

FacebookSDKManager::Task FacebookSDKManager::InitTask(Engine::Callback<void()> callback) {
  const auto start = [this](const Engine::Callback<void(bool)>& done) {
    // The network reports the end of its initialisation without an outcome, so `done` gets true
    // either way. When it is ready already, the task completes without asking it.
    IsInitialized() ? done(true) : SocialNetwork::Current().initialise([done] { done(true); });
  };
  return std::make_shared<Social::AsyncTask<bool>>(start, [this, callback](bool result) {
    // Comes before the user is told, so that the callback already finds the token of an earlier
    // sign-in.
    TryGetToken();
    TellUser(callback);
    return result;
  });
}

FacebookSDKManager::Task FacebookSDKManager::LoginTask(ResultCallback callback, std::optional<Texts> permissions) {
  // Only an absent list is replaced by the defaults; an empty one is passed on as it is.
  const Texts asked = permissions.value_or(Texts{"public_profile", "email", "user_friends"});
  return MakeNetworkTask([asked](const NetworkTask::Done& done) { SocialNetwork::Current().logIn(asked, done); },
                         "FacebookSDKManager : login failed , state : ",
                         [this, callback](const NetworkAnswer&, const ResultState& state) {
                           TryGetToken();
                           TellUser(callback, state.IsNormal(), state);
                         });
}

void FacebookSDKManager::Init(Engine::Callback<void()> callback) {
  // A disabled manager still calls back, though nothing was initialised. The callback has no
  // argument to tell the two apart; IsInitialized does.
  mIsEnable ? InitTask(callback)->Request() : callback();
}

void FacebookSDKManager::Login(ResultCallback callback, std::optional<Texts> permissions) {
  Run(LoginTask(callback, std::move(permissions)), callback);
}

void FacebookSDKManager::LoginAutomatically(ResultCallback callback, std::optional<Texts> permissions) {
  const auto chain = std::make_shared<Social::SerialAsyncTaskExecutor>();
  // The steps are chosen now, not when their turn comes: with the service ready and the player
  // signed out the chain is login and profile, with both done it is the profile alone.
  if (!IsInitialized()) chain->AddTask(InitTask({}));
  if (!IsLogined()) chain->AddTask(LoginTask({}, std::move(permissions)));
  // Only this step has the user's callback. The earlier ones get empty callbacks, so their success
  // isn't reported as the end of the whole.
  chain->AddTask(GetProfileTask(callback, Fields()));
  chain->ExecuteFinishedCallback = [callback](bool hasSucceeded) {
    // Success needs no word here, since the profile step has told the user by then. A failed
    // initialisation or login is reported nowhere else.
    if (!hasSucceeded) TellUser(callback, false, ErrorState());
  };
  Run(chain, callback);
}

// Works while the manager is disabled, too. The stored data must be cleared here, because
// TryGetToken leaves it alone when nobody is signed in.
void FacebookSDKManager::Logout() {
  SocialNetwork::Current().logOut();
  SocialNetwork::Current().clearAccessToken();
  ClearProfile();
}

void FacebookSDKManager::ClearProfile() {
  m_profile = {};
  mToken.reset();
  mValidPermissionList.clear();
}

void FacebookSDKManager::TryGetToken() {
  const auto token = IsLogined() ? SocialNetwork::Current().accessToken() : std::nullopt;
  if (!token) return;
  // Has to precede the new Id below, or the change of player would go unnoticed. With "1" stored
  // and a token for "2", the name, friends and requests of "1" are dropped; with the same player
  // they stay.
  if (m_profile.Id != token->userId) m_profile = {};
  mToken = token->text;
  m_profile.Id = token->userId;
  mValidPermissionList = token->permissions;
}

// ---- The profile ----

FacebookSDKManager::Task FacebookSDKManager::GetReadingTask(const std::string& path, const char* failure,
                                                            std::function<void(Social::GraphAnswer&)> read,
                                                            ResultCallback callback) {
  // Another player may have signed in through MVLoginService, before the question or before its answer.
  const auto asking = std::make_shared<Social::Text>();
  // `asking` is filled when the task is requested, not when it is built: in a chain, the login
  // that decides the player may run in between. The handler shares it.
  const auto start = [this, asking, ask = AskGraph(GraphMethod::Get, path)](const NetworkTask::Done& done) {
    TryGetToken();
    *asking = m_profile.Id;
    ask(done);
  };
  return std::make_shared<NetworkTask>(start, [=, this](const NetworkAnswer& answer) {
    ResultState state = IsSuccessfully(answer);
    if (state.IsNormal()) {
      TryGetToken();
      Social::GraphAnswer document(answer->text);
      // The answer is stored only if the player is still the one who asked. If "1" asked and "2"
      // has signed in since, TryGetToken has set the Id to "2", so `read` is skipped and the state
      // becomes STATE_ERROR. A Logout in between has the same effect, as it clears the Id. Success
      // means that an object came for the right player; parts it lacks are only logged by `read`.
      document.IsObject() && m_profile.Id == *asking ? read(document) : void(state = ErrorState());
    }
    if (!state.IsNormal()) Engine::Log::Error(failure);
    TellUser(callback, state.IsNormal(), state);
    return state.IsNormal();
  });
}

FacebookSDKManager::Task FacebookSDKManager::GetProfileTask(ResultCallback callback, const Fields& fields) {
  // The same fields make up the question and choose what is stored, so parts of the profile that
  // weren't asked for keep their values.
  const auto read = [this, fields](Social::GraphAnswer& answer) { answer.ReadProfile(fields, m_profile); };
  return GetReadingTask("/me?" + fields.ToString(), "FacebookSDKManager : update user profile failed", read, callback);
}

void FacebookSDKManager::UpdateUserProfile(ResultCallback callback, const Fields& fields) {
  Run(GetProfileTask(callback, fields), callback);
}

void FacebookSDKManager::UpdateAllProfile(ResultCallback callback) {
  UpdateUserProfile(callback, Fields());
}

void FacebookSDKManager::UpdateBaseProfile(ResultCallback callback) {
  UpdateUserProfile(callback,
                    Fields({Fields::ID, Fields::FIRST_NAME, Fields::LAST_NAME, Fields::MIDDLE_NAME, Fields::NAME,
                            Fields::NAME_FORMAT, Fields::SHORT_NAME, Fields::EMAIL, Fields::PICTURE}));
}

void FacebookSDKManager::UpdateFriendsProfile(ResultCallback callback) {
  UpdateUserProfile(callback, Fields(Texts{Fields::FRIENDS}));
}

void FacebookSDKManager::UpdateInviteRequest(ResultCallback callback) {
  UpdateUserProfile(callback, Fields(Texts{Fields::APP_REQUESTS}));
}

void FacebookSDKManager::UpdateFriendsProfileOnly(ResultCallback callback) {
  // This path answers with the list itself at the top, not inside a member "friends", so it needs
  // a reader of its own.
  const auto read = [this](Social::GraphAnswer& answer) { answer.ReadFriendsOnly(m_profile); };
  Run(GetReadingTask("/me/friends?fields=id,name,first_name,picture", "FacebookSDKManager : get friends profile failed",
                     read, callback),
      callback);
}

// The profile isn't touched: the request stays in its inviteRequests until they are read again or
// the profile is cleared.
void FacebookSDKManager::DeleteInviteRequest(const std::string& requestId, ResultCallback callback) {
  Run(MakeNetworkTask(AskGraph(GraphMethod::Delete, "/" + requestId),
                      "FacebookSDKManager : delete invite request failed , state : ", TellingState(callback),
                      ", message : "),
      callback);
}

// ---- Pictures ----

void FacebookSDKManager::GetPictureByUserId(const std::string& userId, PictureCallback callback) {
  Run(GetUserPictureTask(userId, callback), callback);
}

void FacebookSDKManager::GetFriendsPicture(PicturesCallback callback) {
  // Run can't serve here, because a PicturesCallback takes no state.
  if (!mIsEnable) return callback(false, std::nullopt);
  // Known friends are used as they are, without asking the network whether the list has changed.
  if (!m_profile.friends.IsEmpty()) return RequestFriendsPictures(callback);
  UpdateFriendsProfile([this, callback](bool hasSucceeded, const ResultState&) {
    hasSucceeded ? RequestFriendsPictures(callback) : TellUser(callback, false, std::nullopt);
  });
}

// The dictionary is shared by the callbacks of all the tasks and the final one. With three friends
// and one failed picture, the user gets false and the two that came. Without friends the executor
// has no tasks and fails, and the dictionary is empty rather than nil.
void FacebookSDKManager::RequestFriendsPictures(const PicturesCallback& callback) {
  const auto pictures = std::make_shared<Pictures>();
  const auto all = std::make_shared<Social::ConcurrentAsyncTaskExecutor>();
  for (const std::string& id : m_profile.friends.Keys()) {
    all->AddTask(GetUserPictureTask(
        id, [id, pictures](bool hasSucceeded, const ResultState&, Engine::Ref<Engine::Texture> picture) {
          // Logging is enough: the executor learns of the failure from the task's own result.
          if (!hasSucceeded) return Engine::Log::Error("FacebookSDKManager : get friend picture failed , id : " + id);
          pictures->Set(id, picture);
        }));
  }
  all->ExecuteFinishedCallback = [callback, pictures](bool hasSucceeded) {
    TellUser(callback, hasSucceeded, *pictures);
  };
  all->Request();
}

// ---- Links and app requests ----

void FacebookSDKManager::ShareLink(const std::string& link, ResultCallback callback) {
  const auto start = [link](const NetworkTask::Done& done) { SocialNetwork::Current().shareLink(link, done); };
  Run(MakeNetworkTask(start, "FacebookSDKManager : share link failed , state : ", TellingState(callback)), callback);
}

void FacebookSDKManager::Notify(const std::string& message, InviteCallback callback, std::optional<Texts> recipients,
                                const std::string& title, const std::string& data, Texts filters) {
  // Recipients that are given, even as an empty list, switch the filters off: {"1"} with
  // "app_users" is sent as recipient "1" and no filter.
  const Engine::AppRequest request{message, title, data, recipients.value_or(Texts()), recipients ? Texts() : filters};
  const auto start = [request](const NetworkTask::Done& done) {
    SocialNetwork& network = SocialNetwork::Current();
    // Done when the task starts, just before sending, and the network keeps this dialog
    // afterwards.
    if (network.shareDialog() != Engine::ShareDialog::Feed) network.setShareDialog(Engine::ShareDialog::Feed);
    network.sendAppRequest(request, done);
  };
  const auto tell = [callback](const NetworkAnswer& answer, const ResultState& state) {
    // The result is read from a failed answer as well, and is null when that names no request.
    TellUser(callback, state.IsNormal(), state,
             answer ? Social::GraphAnswer(answer->text).ReadInviteResult() : nullptr);
  };
  Run(MakeNetworkTask(start, "FacebookSDKManager : send notification failed , state : ", tell), callback);
}

void FacebookSDKManager::NotifyGameFriends(const std::string& message, InviteCallback callback,
                                           std::optional<Texts> recipients, const std::string& title,
                                           const std::string& data) {
  Notify(message, std::move(callback), std::move(recipients), title, data, {"app_users"});
}

// Differs from NotifyGameFriends in the filter alone, so with recipients given both send the same
// request.
void FacebookSDKManager::InviteFriends(const std::string& message, InviteCallback callback,
                                       std::optional<Texts> recipients, const std::string& title,
                                       const std::string& data) {
  Notify(message, std::move(callback), std::move(recipients), title, data, {"app_non_users"});
}
