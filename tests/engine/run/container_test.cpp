/*
 * Tests how the container makes and shares objects. Bindings store factories that run when a type
 * is resolved, and a factory may resolve further types from the container it is given. The tests
 * follow one object through several interfaces, a child container that overrides its parent, and
 * mistakes that must end in an exception.
 */
#include "engine/run/container.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

struct Reader {
  virtual ~Reader() = default;
  virtual int Read() = 0;
};
struct Writer {
  virtual ~Writer() = default;
  virtual void Write(int value) = 0;
};
// The two bases lie at different addresses inside the object, so a pointer to it has to be
// converted for each interface and cannot simply be reinterpreted.
struct Registry : Reader, Writer {
  int value = 0;
  int Read() override { return value; }
  void Write(int written) override { value = written; }
};
struct Loader {
  std::shared_ptr<Writer> writer;
};

TEST(Container, OneInstanceServesAllItsInterfaces) {
  Container container;
  int made = 0;
  // Bound before the Writer it needs, which works because the factory waits for the first Resolve.
  container.BindSingle<Loader>([](Container& c) { return std::make_shared<Loader>(c.Resolve<Writer>()); });
  container.BindSingle<Registry, Reader, Writer>([&](Container&) {
    ++made;
    return std::make_shared<Registry>();
  });
  EXPECT_EQ(made, 0) << "made at the first request";
  container.Resolve<Loader>()->writer->Write(5);
  EXPECT_EQ(container.Resolve<Reader>()->Read(), 5);
  EXPECT_EQ(container.Resolve<Registry>()->value, 5);
  EXPECT_EQ(made, 1);
}

TEST(Container, ChildrenAndRebindingReplaceWithoutTouchingTheRest) {
  Container application, battle(&application);
  application.BindInstance<Registry, Reader>(std::make_shared<Registry>());
  // The child has no binding yet, so this comes from the parent. It is kept to show that the
  // child's later binding leaves the parent's object in place.
  std::shared_ptr<Reader> before = battle.Resolve<Reader>();
  battle.BindEach<Registry, Reader>([](Container&) { return std::make_shared<Registry>(); });
  EXPECT_NE(battle.Resolve<Reader>(), battle.Resolve<Reader>());
  EXPECT_EQ(application.Resolve<Reader>(), before);
}

TEST(Container, MistakesAreNamed) {
  Container container;
  EXPECT_FALSE(container.Has<Reader>());
  try {
    container.Resolve<Reader>();
    FAIL();
  } catch (const std::logic_error& e) {
    EXPECT_NE(std::string(e.what()).find("Reader"), std::string::npos) << e.what();
  }
  // This factory asks for the very type it is making. The container must notice the circle instead
  // of recursing without end, and must still notice it after the first exception has passed
  // through.
  container.BindSingle<Loader>([](Container& c) { return c.Resolve<Loader>(); });
  EXPECT_THROW(container.Resolve<Loader>(), std::logic_error);
  EXPECT_THROW(container.Resolve<Loader>(), std::logic_error) << "the mistake is found every time";
}

}  // namespace
}  // namespace engine
