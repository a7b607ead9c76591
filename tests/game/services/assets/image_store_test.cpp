/*
 * Tests the store that fetches pictures by URL and keeps them as materials. GetImage() returns at
 * once, with null while the picture is missing, and starts the fetch; GetImageAsync() gives a task
 * for it. The fixture serves each request with the current answer and collects the store's events,
 * and a few frames let a request finish.
 */
#include "game/services/assets/image_store.h"

#include "tests/game/services/assets/picture_fixture.h"

namespace game {
namespace {

struct ImageStoreTest : PictureTest {
  ImageStoreTest() {
    // Copies the answer when a request arrives, so a test can change it between two requests.
    web.Handle("/", [this](const HttpRequest&) { return answer; });
  }

  FakeHttpAnswer answer{.body = Png()};
  ImageStore& store = SceneObject::Create("Images").AddComponent<ImageStore>();
  std::vector<ImageStoreEventArgs> events;
  // Declared after events and so destroyed before it: the callback cannot write into a vector that
  // is gone.
  Subscription listening = store.ImageStoreEvent([this](const ImageStoreEventArgs& event) { events.push_back(event); });
  const std::string url = "https://pictures/a";
};

TEST_F(ImageStoreTest, FetchesAPictureOnceForAll) {
  EXPECT_FALSE(store.GetImage(url));
  EXPECT_FALSE(store.GetImage(url));
  Task<std::shared_ptr<Material>> late = store.GetImageAsync(url, {});
  ASSERT_TRUE(late.IsDone());  // it is on its way already
  EXPECT_FALSE(*late.Operation()->value);
  Frames(3);
  ASSERT_EQ(events.size(), 1u);
  EXPECT_EQ(events[0].Url, url);
  EXPECT_TRUE(events[0].Mat);
  EXPECT_EQ(store.GetImage(url), events[0].Mat);
  EXPECT_EQ(web.Requests().size(), 1u);
}

TEST_F(ImageStoreTest, KeepsFiftyAndLeavesTheOthersToTheirUsers) {
  store.GetImage("https://pictures/oldest");
  Frames(3);
  const auto shown = store.GetImage("https://pictures/oldest");
  // One picture plus MAX_CACHE_COUNT others is one too many, so the oldest leaves the store. Its
  // material lives on, because the test still holds it.
  for (int i = 1; i <= ImageStore::MAX_CACHE_COUNT; ++i) store.GetImage("https://pictures/" + std::to_string(i));
  Frames(3);
  EXPECT_TRUE(store.GetImage("https://pictures/1"));
  EXPECT_FALSE(shown->IsDestroyed());
  EXPECT_FALSE(store.GetImage("https://pictures/oldest"));
}

TEST_F(ImageStoreTest, TellsWhatFailedAndTriesAgain) {
  for (const FakeHttpAnswer& bad : {FakeHttpAnswer{.status = 404}, FakeHttpAnswer{.body = "no picture"}}) {
    events.clear();
    answer = bad;
    // A failure is not remembered: the same URL is fetched again each time. The task itself ends
    // normally, with null as its value.
    Task<std::shared_ptr<Material>> wanted = store.GetImageAsync(url, {});
    Frames(3);
    ASSERT_TRUE(wanted.IsDone());
    EXPECT_FALSE(*wanted.Operation()->value);
    ASSERT_EQ(events.size(), 1u);
    EXPECT_FALSE(events[0].Error.empty());
    EXPECT_FALSE(events[0].Mat);
  }
  answer = {.body = Png()};
  Task<std::shared_ptr<Material>> wanted = store.GetImageAsync(url, {});
  Frames(3);
  EXPECT_TRUE(*wanted.Operation()->value);
}

TEST_F(ImageStoreTest, APictureComesAlthoughWhoWaitedForItGaveUp) {
  CancellationSource impatience;
  Task<std::shared_ptr<Material>> wanted = store.GetImageAsync(url, impatience.Token());
  // Cancelling ends only the waiting. The request runs on and its picture still reaches the store.
  impatience.Cancel();
  EXPECT_THROW(wanted.Operation()->ThrowIfFailed(), Cancelled);
  Frames(3);
  EXPECT_TRUE(store.GetImage(url));
}

TEST_F(ImageStoreTest, ForgetsAllAndStopsWhatIsOnItsWay) {
  store.GetImage(url);
  // The request under way is dropped without an event, and the URL is free to be fetched anew.
  store.ClearAll();
  Frames(3);
  EXPECT_TRUE(events.empty());
  store.GetImage(url);
  Frames(3);
  EXPECT_TRUE(store.GetImage(url));
}

TEST_F(ImageStoreTest, ThereIsOne) {
  const ObjectRef second = &SceneObject::Create("More images");
  second->AddComponent<ImageStore>();
  Frames(1);
  // The reference turns false because the whole second object is destroyed, not just its
  // component.
  EXPECT_FALSE(second);
  EXPECT_EQ(ImageStore::Instance(), &store);
}

}  // namespace
}  // namespace game
