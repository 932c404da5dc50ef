/*
 * Parses the JSON text of an answer and copies what it finds into a Profile or an InviteResult.
 * Gaps are logged and entries that can't be used are left out, so one bad entry doesn't spoil the
 * rest. ReadProfile handles the parts its fields name, while ReadFriendsOnly expects the list of
 * friends at the top of the answer. Log lines quote the answer through Quoted, from a copy whose
 * secrets MaskAnswer has replaced.
 */
#include "services/social/GraphAnswer.h"

#include <algorithm>

#include "core/json/SecretMask.h"
#include "engine/device/Log.h"
#include "engine/values/Text.h"

namespace Social {
namespace {

std::string SocialLine(const std::string& text) {
  return "FacebookSDKManager : " + text;
}

// A member of another type counts as missing: "id": "5" gives "5", "id": 5 gives nothing. An empty
// string is still a text, so callers can tell it from a missing one.
Text TextOfMember(const JSONObject& object, std::string_view key) {
  const JSONObject member = object.GetField(key);
  return member.IsString() ? Text(member.str()) : std::nullopt;
}

// Nothing when the object has no list "data".
std::optional<std::vector<JSONObject>> DataOf(const JSONObject& object) {
  const JSONObject data = object.GetField("data");
  // No list and an empty list are different results: callers complain about the first, while the
  // second can be a plain answer without entries.
  if (!data.IsArray()) return {};
  std::vector<JSONObject> entries;
  for (int32_t index = 0; index < data.list_count(); ++index) entries.push_back(data.GetListAt(index));
  return entries;
}

// A missing id or name becomes an empty string, so the checks need only one test to refuse the
// friend. The first name and the address stay optional.
Friend ReadFriend(const JSONObject& entry) {
  return {TextOfMember(entry, "id").value_or(""), TextOfMember(entry, "name").value_or(""),
          TextOfMember(entry, "first_name"), TextOfMember(entry.GetField("picture").GetField("data"), "url")};
}

}  // namespace

// What isn't an object gives nothing without a log line; the callers look for a missing picture
// themselves. The messages below don't end the method: the last line then finds no text and
// returns nothing.
Text DecodePictureUrl(const JSONObject& picture) {
  if (!JSONObject::IsObject(picture)) return {};
  const JSONObject data = picture.GetField("data");
  if (!data) {
    Engine::Log::Error(SocialLine("the data of picture is not exist"));
  } else if (!JSONObject::IsObject(data)) {
    Engine::Log::Error(SocialLine("the data is a null value"));
  } else if (!data.GetField("url")) {
    Engine::Log::Error(SocialLine("the url of picture is not exist"));
  }
  return TextOfMember(data, "url");
}

std::string MaskAnswer(std::string_view text) {
  constexpr std::string_view kName = "access_token=";
  std::string masked;
  // Each round copies up to and including the name, writes *** and drops the value up to its end.
  // "a?access_token=abc&x=1" becomes "a?access_token=***", leaving "&x=1" for the next search. The
  // backslash ends a value too, since JSON may write the & as an escape. Without an end mark,
  // `min` drops the whole rest.
  for (size_t at = text.find(kName); at != text.npos; at = text.find(kName)) {
    masked.append(text.substr(0, at + kName.size())).append("***");
    text.remove_prefix(std::min(text.find_first_of("&\"\\ \n", at), text.size()));
  }
  return MaskSecrets("", masked.append(text));
}

GraphAnswer::GraphAnswer(const std::string& text) : m_json(text), m_masked(MaskAnswer(text)) {}

// Only the first few lines quote the answer: a long one full of bad entries would be written once for each.
std::string GraphAnswer::Quoted() {
  constexpr int32_t kMostQuotes = 16;
  // With m_quotes at 15 the line still gets the text, at 16 it gets the short note. The count
  // belongs to the object, so friends and requests use it up together.
  return ++m_quotes <= kMostQuotes ? m_masked : "(as above)";
}

void GraphAnswer::Complain(const std::string& line) {
  Engine::Log::Error(SocialLine(line) + Quoted());
}

// ---- The profile ----

void GraphAnswer::ReadProfile(const Fields& fields, Profile& profile) {
  ReadMembers(fields, profile);
  if (fields.Contains(Fields::FRIENDS)) ReadFriends(profile);
  // An answer without "apprequests" is no error, and leaves the requests read earlier in place.
  if (fields.Contains(Fields::APP_REQUESTS) && m_json.GetField("apprequests")) ReadInviteRequests(profile);
}

void GraphAnswer::ReadMembers(const Fields& fields, Profile& profile) {
  const auto read = [&](const std::string& key) {
    // A missing member is logged as information only, but the caller still stores the empty
    // result, so an old value doesn't outlive an answer that lacks it.
    if (!m_json.GetField(key)) Engine::Log::Info(SocialLine("key : " + key + " is not exist"));
    return TextOfMember(m_json, key);
  };
  if (fields.Contains(Fields::ID)) {
    const Text id = read(Fields::ID);
    // The id is compared and never stored: the profile's Id comes from the token in
    // FacebookSDKManager::TryGetToken, which relies on it to notice another player.
    if (id && id != profile.Id) Engine::Log::Error(SocialLine("the id in result is not as same as the id in token"));
  }
  // Pairs each key with the member it fills; a further plain text member needs just a line here.
  // The picture is handled apart, because its address lies deeper.
  constexpr std::pair<const char*, Text Profile::*> kMembers[] = {
      {Fields::NAME, &Profile::Name},
      {Fields::FIRST_NAME, &Profile::FirstName},
      {Fields::LAST_NAME, &Profile::LastName},
      {Fields::MIDDLE_NAME, &Profile::MiddleName},
      {Fields::NAME_FORMAT, &Profile::NameFormat},
      {Fields::SHORT_NAME, &Profile::ShortName},
      {Fields::EMAIL, &Profile::Email},
  };
  for (const auto& [key, member] : kMembers) {
    if (fields.Contains(key)) profile.*member = read(key);
  }
  if (!fields.Contains(Fields::PICTURE)) return;
  // A picture without a usable address empties PictureUrl, while an answer without a picture
  // leaves it as it was.
  if (const JSONObject picture = m_json.GetField(Fields::PICTURE)) {
    profile.PictureUrl = DecodePictureUrl(picture);
  } else {
    Complain("the picture info is not exist , result : ");
  }
}

// ---- Friends ----

void GraphAnswer::ReadFriends(Profile& profile) {
  const JSONObject friends = m_json.GetField("friends");
  if (!friends) return Complain("the friends is not exist , result : ");
  // Stands between the two checks: without "friends" the known friends are kept, but once that
  // member is there, they go even if its list is missing. Clearing also removes those who are no
  // longer listed.
  profile.friends.Clear();
  const auto entries = DataOf(friends);
  if (!entries) return Complain("the data of friends is not exist , result : ");
  if (entries->empty()) Engine::Log::Info(SocialLine("friends count is zero"));
  for (const JSONObject& entry : *entries) {
    if (const Friend read = ReadFriend(entry); CheckProfileFriend(entry, read)) profile.friends.Set(read.Id, read);
  }
}

// A friend in the profile needs only an id and a name.
bool GraphAnswer::CheckProfileFriend(const JSONObject& entry, const Friend& read) {
  if (read.Id.empty() || read.Name.empty()) {
    // The entry is looked at again because `read` holds an empty string in both cases.
    Complain(entry.GetField("name") && entry.GetField("id") ? "name or id is empty in friends , result : "
                                                            : "name or id is not exist in friends , result : ");
    return false;
  }
  // From here on a gap is only logged, and the friend is kept without that member.
  if (!read.FirstName) Complain("first_name is not exist in name(" + read.Name + ") , result : ");
  if (const JSONObject picture = entry.GetField("picture"); !picture) {
    Complain("picture is not exist in name(" + read.Name + ") , result : ");
  } else if (!DecodePictureUrl(picture)) {
    Complain("decode picture url failed , result : ");
  }
  return true;
}

void GraphAnswer::ReadFriendsOnly(Profile& profile) {
  const auto entries = DataOf(m_json);
  // Returns before the clearing, so an answer without a list keeps the known friends. An empty
  // list does clear them.
  if (!entries) return Complain("data in friends querying is not exist , result : ");
  profile.friends.Clear();
  if (entries->empty()) Complain("data is null or empty in friends querying, result : ");
  for (const JSONObject& entry : *entries) {
    if (const Friend read = ReadFriend(entry); CheckListedFriend(entry, read)) profile.friends.Set(read.Id, read);
  }
}

// A friend in the list of friends needs all his members.
bool GraphAnswer::CheckListedFriend(const JSONObject& entry, const Friend& read) {
  const JSONObject picture = entry.GetField("picture");
  // Ordered from the outside in, as the first gap ends the check: a missing picture is reported as
  // "picture", not as the "data" inside it.
  const std::pair<JSONObject, std::string> needed[] = {
      {entry, "id"},      {entry, "name"},   {entry, "first_name"},
      {entry, "picture"}, {picture, "data"}, {picture.GetField("data"), "url"},
  };
  for (const auto& [object, key] : needed) {
    if (object.GetField(key)) continue;
    // Tells a key that is absent from a parent that can't have keys. A picture that is a string
    // passes its own test, then fails at "data" as a missing value.
    const bool isObject = JSONObject::IsObject(object);
    Engine::Log::Error(std::string("FacebookSDKManager") + "decode friends profile failed by a " +
                       (isObject ? "missing key" : "missing value") + ", result : " + Quoted() + "\nThere is no " +
                       (isObject ? "member" : "object with the member") + " \"" + key + "\".");
    return false;
  }
  // The loop only proves that the members exist. An id or name that is empty or no string is
  // refused here.
  return !read.Id.empty() && !read.Name.empty();
}

// ---- App requests ----

void GraphAnswer::ReadInviteRequests(Profile& profile) {
  // Cleared before the list is checked, so a malformed one leaves no requests rather than old
  // ones.
  profile.inviteRequests.clear();
  const auto entries = DataOf(m_json.GetField("apprequests"));
  if (!entries) return Complain("the data of app request is null , result : ");
  if (entries->empty()) Engine::Log::Info(SocialLine("request count is zero"));
  for (const JSONObject& entry : *entries) {
    if (std::optional<InviteRequest> request = NewRequest(entry)) profile.inviteRequests.push_back(std::move(*request));
  }
}

// `key` is looked up in the object, `name` only words the log line. A gap doesn't reject the
// request; the member just stays empty.
Text GraphAnswer::ReadOfRequest(const JSONObject& object, const char* key, const char* name) {
  const Text text = TextOfMember(object, key);
  if (!text) Complain(std::string("get ") + name + " of request failed in result : ");
  return text;
}

std::optional<InviteRequest> GraphAnswer::NewRequest(const JSONObject& entry) {
  // The only test that rejects an entry. It asks whether the id exists, so one that is no string
  // passes and leaves request.Id empty.
  if (!entry.GetField("id")) {
    const bool hasMembers = JSONObject::IsObject(entry) && entry.keys_count() > 0;
    Complain(hasMembers ? "id of request is not exist , result : "
                        : "data of app request is null or empty , result : ");
    return {};
  }
  InviteRequest request;
  request.CreatedTime = ReadOfRequest(entry, "created_time", "created time");
  request.Id = ReadOfRequest(entry, "id", "id");
  request.Message = ReadOfRequest(entry, "message", "message");
  // Read without ReadOfRequest, so a request without data causes no complaint.
  request.Data = TextOfMember(entry, "data");
  if (const JSONObject from = entry.GetField("from")) {
    request.FromId = ReadOfRequest(from, "id", "from id");
    request.FromName = ReadOfRequest(from, "name", "from name");
  } else {
    Complain("the key(from) of request data is not exist . result : ");
  }
  if (const JSONObject to = entry.GetField("to")) {
    request.ToId = ReadOfRequest(to, "id", "to id");
    request.ToName = ReadOfRequest(to, "name", "to name");
  } else {
    // A warning, where a missing "from" is an error; it still uses up one of the quotes.
    Engine::Log::Warning(SocialLine("the key(to) of request data is not exist . result : ") + Quoted());
  }
  return request;
}

std::shared_ptr<InviteResult> GraphAnswer::ReadInviteResult() {
  const Text requestId = TextOfMember(m_json, "request");
  // Without the request's id there is no result at all, whereas trouble with the recipients below
  // only leaves ToIdList empty.
  if (!requestId) return nullptr;
  const auto result = std::make_shared<InviteResult>(*requestId);
  const Text to = TextOfMember(m_json, "to");
  if (!m_json.GetField("to")) {
    Engine::Log::Warning(SocialLine("to list is not exist"));
  } else if (!to) {
    Complain("the value of key(to) is null , result : ");
  } else if (to->starts_with(',')) {
    // A text that begins with a comma is kept whole: ",1,2" gives the single entry ",1,2", while
    // "1,2" gives "1" and "2".
    result->ToIdList = {*to};
  } else {
    for (const std::string_view id : Engine::Split(*to, ",")) result->ToIdList.emplace_back(id);
  }
  return result;
}

}  // namespace Social
