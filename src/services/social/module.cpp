/*
 * Makes the social manager, its records and its task classes known to scripts. The manager's
 * operations answer through C++ callbacks with several arguments, while a script function here
 * takes one array, so small adapters pack the arguments before the call. Function templates bind
 * such an adapter to a member function of the manager, and Describe registers the results beside
 * the methods that need no adapting. DescribeSocial at the end enters the types in the registry.
 */
#include "services/module.h"

#include "engine/script/ScriptArrays.h"
#include "engine/values/Fields.h"
#include "services/social/FacebookSDKManager.h"

namespace {

using SocialManager = FacebookSDKManager;
using ArrayFunction = const Engine::ScriptFunction&;  // takes one array of plain values
using OptionalTexts = std::optional<SocialManager::Texts>;

// {success, state, message}
SocialManager::ResultCallback ResultAsArray(ArrayFunction function) {
  // An empty function becomes an empty callback and not a lambda around nothing, so the manager
  // can still see that nobody listens.
  if (function.IsEmpty()) return {};
  return [function](bool success, const Social::ResultState& state) {
    // Checked when the answer comes, not when the callback is made, since the function may have
    // died in between. The lambda holds its own copy of the function, as the reference passed in
    // may not outlive the call.
    if (function.IsDead()) throw Social::DisposedCallback();
    const Engine::Value items[] = {success, state.State, state.Message};
    function.Invoke(Engine::MakeArrayFor(function, items));
  };
}

// {success, state, message, request id, recipient ids}; without a request the last two are 0 and nil.
SocialManager::InviteCallback InviteAsArray(ArrayFunction function) {
  // As in ResultAsArray, no function means an empty callback.
  if (function.IsEmpty()) return {};
  return [function](bool success, const Social::ResultState& state,
                    const std::shared_ptr<Social::InviteResult>& result) {
    if (function.IsDead()) throw Social::DisposedCallback();
    // The array has five places in either case, so a script can read them by position without
    // checking the length first.
    Engine::Value items[] = {success, state.State, state.Message, 0, nullptr};
    if (result) {
      items[3] = result->RequestId;
      // The ids become script values one by one. A request without recipients gives an empty array
      // here, not nil, which stands only for a missing request.
      items[4] =
          Engine::MakeArrayFor(function, std::vector<Engine::Value>(result->ToIdList.begin(), result->ToIdList.end()));
    }
    function.Invoke(Engine::MakeArrayFor(function, items));
  };
}

// Operation is a template argument, so each instance is a plain function with the manager as its
// first parameter, which is the shape that Extension registers. The permissions stay optional on
// their way: no list and an empty list reach the manager as different things.
template <auto Operation>
void LogInWithArray(SocialManager& manager, ArrayFunction callback, OptionalTexts permissions) {
  (manager.*Operation)(ResultAsArray(callback), std::move(permissions));
}

// For the operations that need nothing but a callback.
template <auto Operation>
void UpdateWithArray(SocialManager& manager, ArrayFunction callback) {
  (manager.*Operation)(ResultAsArray(callback));
}

// For the operations that take one text ahead of the callback; the text is passed on unchanged.
template <auto Operation>
void SendWithArray(SocialManager& manager, const std::string& what, ArrayFunction callback) {
  (manager.*Operation)(what, ResultAsArray(callback));
}

// These operations answer with an InviteResult besides the state, hence InviteAsArray and its five
// places instead of three.
template <auto Operation>
void NotifyWithArray(SocialManager& manager, const std::string& message, ArrayFunction callback,
                     OptionalTexts recipients, const std::string& title, const std::string& data) {
  (manager.*Operation)(message, InviteAsArray(callback), std::move(recipients), title, data);
}

// The fold registers one property for each member pointer, under the member's own name, so
// renaming a field of Profile also renames what scripts see. Each getter fetches the profile anew
// when it is read.
template <auto... Members>
void DescribeProfileTexts(Engine::TypeInfo<SocialManager>& type) {
  (type.ExtensionProperty<[](const SocialManager& manager) { return manager.GetProfile().*Members; }>(
       Engine::MemberName<Members>()),
   ...);
}

void DescribeSocialProperties(Engine::TypeInfo<SocialManager>& type) {
  using M = SocialManager;
  using P = Social::Profile;
  using Engine::Array;
  // These are all optional texts, which lets one getter serve them. The friends and the requests
  // are containers and get their own properties below.
  DescribeProfileTexts<&P::Id, &P::Name, &P::Email, &P::PictureUrl, &P::FirstName, &P::LastName, &P::MiddleName,
                       &P::NameFormat, &P::ShortName>(type);
  // Friends and requests are offered twice, as the list itself and, under the other name, as an
  // Array made from the same values. Both are built from the current profile at each read, so a
  // script that loops over one should keep it in a variable.
  type.Property<&M::Token>("Token")
      .Property<&M::IsLogined>("IsLogined")
      .Property<&M::IsInitialized>("IsInitialized")
      .Property<&M::ValidPermissionList>("ValidPermissionList")
      .ExtensionProperty<[](const M& manager) { return Array<std::string>(manager.ValidPermissionList()); }>(
          "ValidPermissions")
      .ExtensionProperty<[](const M& manager) { return manager.GetProfile().friends.Values(); }>("FriendList")
      .ExtensionProperty<[](const M& manager) { return Array<Social::Friend>(manager.GetProfile().friends.Values()); }>(
          "Friends")
      .ExtensionProperty<[](const M& manager) { return manager.GetProfile().inviteRequests; }>("InviteRequestList")
      .ExtensionProperty<[](const M& manager) {
        return Array<Social::InviteRequest>(manager.GetProfile().inviteRequests);
      }>("InviteRequests");
}

}  // namespace

void FacebookSDKManager::Describe(Engine::TypeInfo<FacebookSDKManager>& type) {
  using M = FacebookSDKManager;
  // The properties come from the helper above; only methods are added from here on.
  DescribeSocialProperties(type);
  // GetInstance returns a reference; the lambda passes on the address of that same object.
  type.Method<[] { return &GetInstance(); }>("GetInstance")
      .Method<&M::Enable>("Enable")
      .Method<&M::Disable>("Disable")
      .Method<&M::IsEnable>("IsEnable")
      .Method<&M::Init>("Init")
      .Method<&M::Logout>("Logout")
      .Method<&M::ClearProfile>("ClearProfile")
      .Method<&M::TryGetToken>("TryGetToken")
      .Method<&M::UpdateUserProfile>("UpdateUserProfile")
      .Method<&M::UpdateFriendsProfileOnly>("UpdateFriendsProfileOnly")
      .Method<&M::GetPictureByUserId>("GetPictureByUserId")
      .Method<&M::GetCurrentPicture>("GetCurrentPicture")
      .Method<&M::GetFriendsPicture>("GetFriendsPicture")
      .Method<&M::Notify>("Notify")
      .Method<&M::CancelAllTask>("CancelAllTask")
      .Method<&M::IsSuccessfully>("IsSuccessfully")
      .Method<&M::DecodePictureUrl>("DecodePictureUrl");
  // Everything with a callback goes through the templates above. An operation named here must not
  // be overloaded in the manager, because an overloaded name can't be deduced as an auto template
  // argument. The Defaults behind the two notifying operations fill their last two parameters,
  // title and data.
  type.Extension<&LogInWithArray<&M::Login>>("Login")
      .Extension<&LogInWithArray<&M::LoginAutomatically>>("LoginAutomatically")
      .Extension<&UpdateWithArray<&M::UpdateAllProfile>>("UpdateAllProfile")
      .Extension<&UpdateWithArray<&M::UpdateBaseProfile>>("UpdateBaseProfile")
      .Extension<&UpdateWithArray<&M::UpdateFriendsProfile>>("UpdateFriendsProfile")
      .Extension<&UpdateWithArray<&M::UpdateInviteRequest>>("UpdateInviteRequest")
      .Extension<&SendWithArray<&M::DeleteInviteRequest>>("DeleteInviteRequest")
      .Extension<&SendWithArray<&M::ShareLink>>("ShareLink")
      .Extension<&NotifyWithArray<&M::NotifyGameFriends>>("NotifyGameFriends")
      .Defaults("", "")
      .Extension<&NotifyWithArray<&M::InviteFriends>>("InviteFriends")
      .Defaults("", "");
}

namespace Social {

using Engine::DescribeFields;

void ResultState::Describe(Engine::TypeInfo<ResultState>& type) {
  using S = ResultState;
  type.Named("FacebookSDKManager.ResultState").Constructor<int32_t, std::string>().Text<&S::ToString>();
  // State and Message belong to each object, the constants to the class. A new STATE_ constant
  // needs an entry here and a text in ToString.
  DescribeFields<&S::State, &S::Message, &STATE_NORMAL, &STATE_RESULT_IS_NULL, &STATE_ERROR, &STATE_CANCELLED,
                 &STATE_EMPTY_RESPONSE>(type);
}

void Fields::Describe(Engine::TypeInfo<Fields>& type) {
  // The list may be left out by a script. An empty list makes the constructor choose every part.
  type.Named("FacebookSDKManager.Fields")
      .Constructor<std::vector<std::string>>()
      .Defaults(nullptr)
      .Method<&Fields::Contains>("Contains")
      .Text<&Fields::ToString>();
  // The constants let scripts name the parts exactly as Contains compares them, including the long
  // texts of FRIENDS and APP_REQUESTS.
  DescribeFields<&ID, &FIRST_NAME, &LAST_NAME, &MIDDLE_NAME, &NAME, &NAME_FORMAT, &SHORT_NAME, &EMAIL, &PICTURE,
                 &FRIENDS, &APP_REQUESTS>(type);
}

void Friend::Describe(Engine::TypeInfo<Friend>& type) {
  // Equality goes by id alone, so two records of one friend are equal even if the name or picture
  // differs. A null on the right side is unequal and is not dereferenced.
  type.Named("FacebookSDKManager.Friend")
      .Method<[](const Friend& one, const Friend* other) { return other && one == *other; }>("__eq")
      .Text<&Friend::ToString>();
  DescribeFields<&Friend::Id, &Friend::Name, &Friend::FirstName, &Friend::PictureUrl>(type);
}

void InviteRequest::Describe(Engine::TypeInfo<InviteRequest>& type) {
  using R = InviteRequest;
  // CreatedDateTime is worked out at each read and throws FormatError for a text that is no date.
  // CreatedTime below gives the raw text and can't fail that way.
  type.Named("FacebookSDKManager.InviteRequest").Property<&R::CreatedDateTime>("CreatedDateTime").Text<&R::ToString>();
  DescribeFields<&R::Id, &R::Message, &R::CreatedTime, &R::FromId, &R::FromName, &R::ToId, &R::ToName, &R::Data>(type);
}

void InviteResult::Describe(Engine::TypeInfo<InviteResult>& type) {
  // Described without a constructor, like Friend and InviteRequest: scripts receive these records
  // and don't make them.
  type.Named("FacebookSDKManager.InviteResult").Text<&InviteResult::ToString>();
  DescribeFields<&InviteResult::RequestId, &InviteResult::ToIdList>(type);
}

void ITask::Describe(Engine::TypeInfo<ITask>& type) {
  // The interface that the executors below name as their base. It has no constructor for scripts.
  type.Named("FacebookSDKManager.ITask")
      .Method<&ITask::Request>("Request")
      .Method<&ITask::SetCallbackFinishedListener>("SetCallbackFinishedListener")
      .Method<&ITask::Cancel>("Cancel");
}

void AsyncTaskExecutor::Describe(Engine::TypeInfo<AsyncTaskExecutor>& type) {
  // Describes what both kinds of executor share, so they add only their name and constructor.
  type.Named("FacebookSDKManager.AsyncTaskExecutor")
      .Base<ITask>()
      .State<&AsyncTaskExecutor::ExecuteFinishedCallback>("ExecuteFinishedCallback")
      .Method<&AsyncTaskExecutor::AddTask>("AddTask")
      .AllowsNil()
      .Method<&AsyncTaskExecutor::Clear>("Clear");
}

void SerialAsyncTaskExecutor::Describe(Engine::TypeInfo<SerialAsyncTaskExecutor>& type) {
  // Unlike its base, this one can be constructed by a script, without arguments.
  type.Named("FacebookSDKManager.SerialAsyncTaskExecutor").Base<AsyncTaskExecutor>().Constructor<>();
}

void ConcurrentAsyncTaskExecutor::Describe(Engine::TypeInfo<ConcurrentAsyncTaskExecutor>& type) {
  // Offers the same members as the serial executor, since all of them come from the base.
  type.Named("FacebookSDKManager.ConcurrentAsyncTaskExecutor").Base<AsyncTaskExecutor>().Constructor<>();
}

}  // namespace Social

void DescribeSocial(Engine::ClassRegistry& registry) {
  // Base types stand before the types that name them: ITask, then AsyncTaskExecutor, then its two
  // kinds. Keep to that when adding one.
  registry.Add<FacebookSDKManager>();
  registry.Add<Social::ResultState>();
  registry.Add<Social::Fields>();
  registry.Add<Social::Friend>();
  registry.Add<Social::InviteRequest>();
  registry.Add<Social::InviteResult>();
  registry.Add<Social::ITask>();
  registry.Add<Social::AsyncTaskExecutor>();
  registry.Add<Social::SerialAsyncTaskExecutor>();
  registry.Add<Social::ConcurrentAsyncTaskExecutor>();
}
