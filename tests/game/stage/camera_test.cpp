/*
 * Checks that the camera backs away while a registered layout element asks for room, and comes
 * home when it stops asking. The fixture puts the camera under a rig that carries the camera work,
 * so the camera's local z alone tells how far it has moved. The element is measured by its
 * vertices on the screen, and frames have to pass before a request shows any effect. Registration
 * comes first, then the request.
 */
#include <algorithm>

#include "game/stage/sequence/camera_layout.h"
#include "game/stage/sequence/camera_work.h"
#include "tests/support/vector_screen.h"

namespace game {
namespace {

struct CameraLayoutTest : VectorScreenTest {
  CameraLayoutTest() {
    SceneObject& rig = SceneObject::Create("Rig");
    rig.transform.SetPosition({0, 0, -10});
    SceneObject& eye = SceneObject::Create("Camera", &rig);
    eye.tag = "MainCamera";
    eye.AddComponent<Camera>();
    eye.transform.SetLocalPosition({});
    rig.AddComponent<CameraWork>();
    Frames(1);
  }

  static float Way() { return CameraWork::Camera()->GetTransform().LocalPosition().z; }
  static float HighestPoint(const ILayoutElement& element) {
    // Screen y grows downwards, so the highest point is the smallest y.
    float highest = 1e9f;
    for (const auto& vertex : element.Vertices3DTo2D()) highest = std::min(highest, vertex.screen.y);
    return highest;
  }
};

TEST_F(CameraLayoutTest, MovesBackUntilTheFigureHasLeftTheBandAndReturns) {
  SceneObject& figure = SceneObject::Create("Figure");
  figure.AddComponent<MeshRenderer>().SetSharedMesh(Mesh::Quad(2, 10));
  auto element = std::make_unique<LayoutElementWrapper>(figure);
  // The figure has to reach above 220 at first, or there would be nothing to move away from.
  ASSERT_LT(HighestPoint(*element), 220);
  int moves = 0;
  const Subscription listening = CameraWork::OnMoveCamera([&] { ++moves; });
  Frames(3);
  EXPECT_EQ(moves, 0) << "nobody is registered";

  CameraWork::RegisterLayoutObj(*element);
  Frames(3);
  EXPECT_NEAR(Way(), 0, 1e-4f) << "it does not ask";
  element->ReqLayout = true;
  Frames(90);
  EXPECT_GE(HighestPoint(*element), 220);
  EXPECT_LT(Way(), -0.5f);
  element->ReqLayout = false;
  Frames(90);
  EXPECT_NEAR(Way(), 0, 0.01f);

  element->ReqLayout = true;
  // The element dies while it is registered and still asking, and the camera must then stay still.
  element = nullptr;  // without a word
  moves = 0;
  Frames(3);
  EXPECT_EQ(moves, 0);
}

}  // namespace
}  // namespace game
