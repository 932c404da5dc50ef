#pragma once

#include <memory>

#include "core/json/JSONObject.h"
#include "engine/values/Dictionary.h"
#include "services/social/SocialRecords.h"

namespace Social {

// What the network has told of the player.
struct Profile {
  Text Id, Name, FirstName, LastName, MiddleName, NameFormat, ShortName, Email, PictureUrl;
  Engine::Dictionary<std::string, Friend> friends;  // by id, in the answer's order; of two with one id the last stays
  std::vector<InviteRequest> inviteRequests;
};

// The URL in a picture object, {"data": {"url": ...}}. What is missing on the way is logged.
Text DecodePictureUrl(const JSONObject& picture);

// A text of the network for a log line. Its links, as that to a list's next page, have the access token in their query.
std::string MaskAnswer(std::string_view text);

// Reads one JSON answer of the network. What it lacks is logged and left out; nothing is thrown.
class GraphAnswer {
 public:
  explicit GraphAnswer(const std::string& text);

  bool IsObject() const { return JSONObject::IsObject(m_json); }

  void ReadProfile(const Fields& fields, Profile& profile);
  void ReadFriendsOnly(Profile& profile);
  std::shared_ptr<InviteResult> ReadInviteResult();  // null when it names no request

 private:
  void ReadMembers(const Fields& fields, Profile& profile);
  void ReadFriends(Profile& profile);
  bool CheckProfileFriend(const JSONObject& entry, const Friend& read);
  bool CheckListedFriend(const JSONObject& entry, const Friend& read);
  void ReadInviteRequests(Profile& profile);
  std::optional<InviteRequest> NewRequest(const JSONObject& entry);
  Text ReadOfRequest(const JSONObject& object, const char* key, const char* name);

  void Complain(const std::string& line);  // an error, with the answer behind it
  std::string Quoted();

  JSONObject m_json;
  std::string m_masked;
  int32_t m_quotes = 0;
};

}  // namespace Social
