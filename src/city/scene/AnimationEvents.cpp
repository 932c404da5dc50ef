/*
 * Passes calls from animation clips on to the scripts through TellCityScripts, except for
 * DestroyAnimator, which acts on its node alone.
 */
#include "city/scene/AnimationEvents.h"

#include "core/bus/MsgHelper.h"
#include "core/bus/MsgManager.h"
#include "core/json/JSONObject.h"
#include "engine/animation/Animator.h"
#include "engine/scene/Node.h"
#include "engine/scene/Scene.h"

namespace {

void TellCityScripts(std::string_view action, std::string_view text = "nothing") {
  MsgManager::BroadcastToLua(MsgHelper::Action("MainCity", action), text);
}

}  // namespace

// These events share one action and one event_name, so scripts can tell them apart only by
// event_id: "door" is sent as the text of an object with event_id "door" and event_name
// "cg_animation".
void MainSceneAnimationEvent::TriggerEvent(std::string_view eventId) const {
  const JSONObject event(JSONObject::Type::OBJECT);
  event.AddField("event_id", JSONObject::StringJson(eventId));
  event.AddField("event_name", JSONObject::StringJson("cg_animation"));
  TellCityScripts("action_anim_event", event.print());
}

void MainCityAnimatorCtl::NearToFarOver() const {
  TellCityScripts("action_near_to_far_over");
}

void MainCityAnimatorCtl::FarToNearOver() const {
  TellCityScripts("action_far_to_near_over");
}

void MainCityAnimatorCtl::TimeAgeOVer() const {
  TellCityScripts("action_time_age_over");
}

void MainCityAnimatorCtl::DestroyAnimator() const {
  Engine::Destroy(GetNode().Get<Engine::Animator>());
}
