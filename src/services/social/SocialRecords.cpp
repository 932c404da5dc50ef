/*
 * Gives the social records their text forms and the little logic they have beyond plain data.
 * Optional texts that the network left out print as empty. Fields also settles which parts of the
 * profile are asked for, and InviteRequest reads its time from the raw text only when asked, so a
 * bad time shows up there and not when the record is filled.
 */
#include "services/social/SocialRecords.h"

#include <algorithm>

#include "engine/values/Error.h"
#include "engine/values/Text.h"

namespace Social {

std::string ResultState::ToString() const {
  // Indexed by the STATE_ constants, so both must keep one order: 3 gives "canceled", while -1 or
  // 5 gives an empty text.
  constexpr const char* kTexts[] = {"normal", "result is null", "error", "canceled", "empty response"};
  return State >= 0 && State < std::ssize(kTexts) ? kTexts[State] : "";
}

Fields::Fields(std::vector<std::string> fields) : mFieldList(std::move(fields)) {
  if (!mFieldList.empty()) return;
  mFieldList = {ID,         FIRST_NAME, LAST_NAME, MIDDLE_NAME, NAME,        NAME_FORMAT,
                SHORT_NAME, EMAIL,      PICTURE,   FRIENDS,     APP_REQUESTS};
}

bool Fields::Contains(std::string_view field) const {
  // The whole entry must match: "friends" isn't found in the full list, because FRIENDS carries
  // its subfields in braces.
  return std::ranges::find(mFieldList, field) != mFieldList.end();
}

std::string Fields::ToString() const {
  return "fields=" + Engine::Join(mFieldList, ",");
}

std::string Friend::ToString() const {
  return "id : " + Id + " , name : " + Name + "\nurl : " + PictureUrl.value_or("");
}

Engine::DateTime InviteRequest::CreatedDateTime() const {
  const std::string text = CreatedTime.value_or("");
  // Without a "+", find gives npos and substr keeps the whole text. "2020-01-02T03:04:05+0000" is
  // read as "2020-01-02T03:04:05".
  const auto time = Engine::DateTime::Read(text.substr(0, text.find('+')), "yyyy-MM-ddTHH:mm:ss");
  if (!time) throw Engine::FormatError("The app request's time \"" + text + "\" is no date.");
  return *time;
}

std::string InviteRequest::ToString() const {
  return "id : " + Id.value_or("") + "\nmessage : " + Message.value_or("") +
         "\ncreated_time : " + CreatedTime.value_or("") + "\nfrom id : " + FromId.value_or("") +
         "\nfrom name : " + FromName.value_or("") + "\nto id : " + ToId.value_or("") +
         "\nto name : " + ToName.value_or("") + "\ndata : " + Data.value_or("");
}

std::string InviteResult::ToString() const {
  return "request : " + RequestId +
         (ToIdList.empty() ? " , to : []" : "\n , to : [" + Engine::Join(ToIdList, " , ") + "]");
}

}  // namespace Social
