/*
 * Checks the order in which subscribers, disposables, awaiters and destroy triggers are called,
 * mostly by letters collected in a string. The harder cases change the subject or its
 * subscriptions from inside a callback. Subscriptions last as long as their handle: assigning
 * nullptr to it ends them.
 */
#include "game/base/observables.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/run/frame_loop.h"
#include "engine/run/object.h"
#include "game/base/scene_objects.h"
#include "game/base/waiting/older/callback_awaiter.h"

namespace game {
namespace {

TEST(ValueSubject, TellsSubscribersInOrderAndWhatItHolds) {
  std::string notes;
  auto note = [&](char who) { return [&notes, who](int value) { notes += who + std::to_string(value) + " "; }; };
  ValueSubject<int> subject(1);
  Subscription a = subject.Subscribe(note('a'));
  Subscription b = subject.Skip(1).Subscribe(note('b'));
  // The odd 1 is filtered out before Skip counts, so Skip swallows the first 2 and the second 2 is
  // the first value noted.
  Subscription c = subject.Where([](int value) { return value % 2 == 0; }).Skip(1).Subscribe(note('c'));
  subject.Send(2);
  subject.Send(2);
  a = nullptr;
  subject.Send(4);
  // Subscribing tells the held value at once, hence a1, and sending an equal value tells it again.
  EXPECT_EQ(notes, "a1 a2 b2 a2 b2 c2 b4 c4 ");
  EXPECT_EQ(subject.Value(), 4);
}

TEST(ValueSubject, CanBeSentToAndLeftWhileItTells) {
  std::string notes;
  auto subject = std::make_unique<ValueSubject<std::string>>("");
  Subscription last;
  Subscription first = subject->Skip(1).Subscribe([&](const std::string& value) {
    notes += "<" + value;
    // The inner Send runs to its end first, so the second subscriber hears y before x: "<x<y>y>x".
    if (value == "x") subject->Send("y");
    // The second subscriber is still due for this value, but once ended it must not be called.
    if (value == "leave") last = nullptr;
    // Destroys the subject in the middle of its own Send; this closure has to survive until it
    // returns, as it still uses notes.
    if (value == "end") subject = nullptr;
    notes += ">";
  });
  last = subject->Skip(1).Subscribe([&](const std::string& value) { notes += value; });
  subject->Send("x");
  EXPECT_EQ(notes, "<x<y>y>x");
  subject->Send("leave");
  subject->Send("end");
  EXPECT_EQ(notes, "<x<y>y>x<leave><end>");
}

TEST(CompositeDisposable, EndsSubscriptionsTogether) {
  std::string notes;
  auto ending = [&](char letter) { return Subscription(&notes, [letter](std::string* text) { *text += letter; }); };
  CompositeDisposable subscriptions;
  subscriptions.Add(ending('a'));
  subscriptions.Add(ending('b'));
  subscriptions.Clear();
  subscriptions.Add(ending('c'));
  subscriptions.Dispose();
  // After Dispose, unlike after Clear, an added subscription is ended on the spot, and a second
  // Dispose throws.
  subscriptions.Add(ending('d'));
  EXPECT_EQ(notes, "abcd");
  EXPECT_EQ(subscriptions.Count(), 0);
  EXPECT_THROW(subscriptions.Dispose(), std::logic_error);
}

TEST(CallbackAwaiter, CompletesOncePerWait) {
  FrameLoop loop;
  CallbackAwaiter<int> awaiter;
  // Nobody is waiting yet, so this completion is lost and the next wait starts fresh.
  awaiter.OnCompleted(1);
  Task<int> task = awaiter.CallbackAsync({});
  EXPECT_FALSE(task.IsDone());
  awaiter.OnCompleted(2);
  // The wait ended with 2, so 3 changes nothing.
  awaiter.OnCompleted(3);
  ASSERT_TRUE(task.IsDone());
  EXPECT_EQ(task.Operation()->value, 2);

  CancellationSource source;
  task = awaiter.CallbackAsync(source.Token());
  source.Cancel();
  // A completion after the cancelling must not turn the task into a success.
  awaiter.OnCompleted(4);
  ASSERT_TRUE(task.IsDone());
  EXPECT_THROW(std::rethrow_exception(task.Operation()->Error()), Cancelled);
}

TEST(SceneObjectUtils, DestroyTriggersRunInOrder) {
  FrameLoop loop;
  std::string notes;
  SceneObject& object = SceneObject::Create("card");
  SceneObject& child = SceneObject::Create("text", &object);
  object.SetActive(false);
  SceneObjectUtils::AddDestroyTrigger(child, [&] { notes += 'a'; });
  SceneObjectUtils::AddDestroyTrigger(child, [&] { notes += 'b'; });
  EngineUtils::SetLayer(object, 5);
  EXPECT_EQ(child.layer, 5);
  // Destroying the parent takes the child along, and its triggers run though the parent was
  // inactive when they were added.
  object.DestroyNow();
  EXPECT_EQ(notes, "ab");
}

}  // namespace
}  // namespace game
