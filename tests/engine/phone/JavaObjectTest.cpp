/*
 * Checks the desktop counterpart of calls into Java, where classes are tables of named functions
 * held by JavaControl and JavaObject looks them up by name. The tests read built-in classes,
 * provoke each kind of failure, and let a worker thread call back into an object made here. Class
 * tables can be replaced or removed, which lets a test decide what a call returns. Failed lookups
 * throw JavaError, so callers need to be ready for it.
 */
#include "engine/phone/JavaObject.h"

#include <gtest/gtest.h>

#include "engine/device/Device.h"
#include "engine/device/WorkControl.h"
#include "engine/phone/JavaControl.h"
#include "engine/phone/ServiceRecord.h"
#include "support/World.h"

using namespace Engine;

namespace {

TEST(JavaObject, TheClassesOfTheGameAreThere) {
  World world;
  // On Android SDK_INT is a static field, not a method. Here Call() reads it by name all the same.
  EXPECT_EQ(JavaObject::Class("android.os.Build$VERSION").Call("SDK_INT"), Value(30));
  Device::current.uniqueId = "00112233445566778899aabbccddeeff";
  const JavaObject activity = JavaObject::Activity();
  const JavaObject ids = JavaObject::Class("com.mavo.mvdeviceid.MVUDID");
  // The UUID is the device's 32 hexadecimal digits with four hyphens put in, which also gives the
  // 36 characters expected of the random one.
  EXPECT_EQ(ids.Call("GetAndroidIDToUUID", {activity}).Text(), "00112233-4455-6677-8899-aabbccddeeff");
  EXPECT_EQ(ids.Call("GenerateRandomUUID", {activity}).Text().size(), 36u);
  const JavaObject country = JavaObject::New("com.mavo.sundrake.mvcountrycode.AcquireCountryCode");
  EXPECT_EQ(country.Call("getCountryCode").Text(), "US");
  const JavaObject resources = JavaObject::From(activity.Call("getResources"));
  // The text is found in two steps as on Android: the name gives an identifier, and the identifier
  // gives the text.
  EXPECT_EQ(resources.Call("getString", {resources.Call("getIdentifier", {"google_app_id", "string", "game"})}).Text(),
            "desktop");
}

TEST(JavaObject, EveryCallMayFail) {
  World world;
  EXPECT_THROW(JavaObject::Class("com.example.Missing"), JavaError);
  EXPECT_THROW(JavaObject::Activity().Call("missing"), JavaError);
  // An empty object belongs to no class, and calling it throws instead of doing nothing.
  EXPECT_THROW(JavaObject().Call("anything"), JavaError);
  JavaControl::RemoveClass("game.Player");
  EXPECT_THROW(JavaObject::Activity(), JavaError);
  JavaControl::SetClass({"game.Player", {{"currentActivity", [](const auto&) { return Value(); }}}});
  // A class that is there but has no current activity gives an empty object, not an error. Code
  // that asks for the activity has to handle both outcomes.
  EXPECT_FALSE(JavaObject::Activity());
}

TEST(JavaObject, JavaCallsBackOnItsOwnThread) {
  World world;
  JavaObject kept;
  JavaControl::SetClass({"com.mavo.application.MVCmpUtil", {{"ShowPolicyPop", [&](const auto& arguments) {
                                                               // The second argument is the callback object.
                                                               // Keeping it lets the test call it later, after
                                                               // ShowPolicyPop has returned.
                                                               kept = JavaObject::From(arguments.at(1));
                                                               return Value();
                                                             }}}});
  ServiceRecord record;
  // It starts as true, so the check below fails if the callback is never called, as well as if it
  // runs on the main thread.
  bool wasMainThread = true;
  const JavaObject callback("com.mavo.application.MVJavaPureCallback", {{"OnCallback", [&](const auto&) {
                                                                           wasMainThread = IsMainThread();
                                                                           return Value();
                                                                         }}});
  JavaObject::Class("com.mavo.application.MVCmpUtil").Call("ShowPolicyPop", {JavaObject::Activity(), callback});
  RunOnWorker([&] { kept.Call("OnCallback"); });
  // Waiting makes it certain that the worker has written the flag and the record before they are
  // read.
  WorkControl::WaitForWorkers();
  EXPECT_FALSE(wasMainThread);
  // The record begins when it is constructed and holds calls in both directions, including the one
  // made by the worker.
  EXPECT_EQ(record.Take(),
            std::vector<std::string>({"game.Player.currentActivity", "com.mavo.application.MVCmpUtil.ShowPolicyPop",
                                      "com.mavo.application.MVJavaPureCallback.OnCallback"}));
}

}  // namespace
