// The board, its discs and their pictures.
#include "engine/draw/hits.h"
#include "engine/draw/renderers.h"
#include "game/base/view/camera_points.h"
#include "game/definitions/cards/card.h"
#include "game/stage/board/game_chara.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/board/piece_atlas.h"
#include "game/stage/sequence/stage_scene.h"
#include "tests/game/stage/board_fixture.h"

namespace game {
namespace {

// One card for each letter, which names its picture.
BattleCardList CardsOf(const std::string& prefix, std::string_view pictures) {
  BattleCardList cards;
  for (char picture : pictures) {
    cards.push_back(std::make_shared<BattleCard>());
    // The size is read after the push, so numbering starts at 0 and the id agrees with the atlas
    // index: CardsOf("p", "ab") gives p0 with picture a and index 0, then p1 with picture b and
    // index 1.
    cards.back()->UqId = prefix + std::to_string(cards.size() - 1);
    cards.back()->AssetId = std::string(1, picture);
    cards.back()->SetAtlasIndex(static_cast<int>(cards.size()) - 1);
  }
  return cards;
}

TEST_F(BoardTest, DiscsLieWhereTheLayoutWantsThemAndATapFindsTheCell) {
  const std::pair<Location, Vector2> CORNERS[] = {
      {{0, 0}, {204, 412}}, {{5, 0}, {820, 412}}, {{0, 5}, {187, 964}}, {{5, 5}, {837, 964}}};
  for (auto [location, expected] : CORNERS) {
    GameBoardCellView& cell = Cell(location.Col, location.Row);
    const Vector2 seen = EngineUtils::WorldToScreen(cell.GetTransform().ToWorld({0, GamePiece::PositionY, 0}));
    EXPECT_LT(Distance(seen, expected), 2) << location.ToString();
    // The ray counts y from the opposite edge of a screen 1536 high, so a disc seen at y 412 is
    // tapped at 1124.
    const std::vector<RayHit> hits = CastRay(CameraWork::Camera()->ScreenRay({seen.x, 1536 - seen.y}));
    // This must stop the test, because front() of an empty list is undefined.
    ASSERT_FALSE(hits.empty());
    EXPECT_EQ(hits.front().object, &cell.Object());
  }
}

TEST_F(BoardTest, ADiscShowsItsSideAfterEveryFlipEvenWhenTheyOverlap) {
  GamePiece& piece = *Cell(2, 2).Piece();
  // With 20 frames between them the flips have time to run; with 3, a new flip begins while the
  // last may still be turning. Both passes end on BLACK, so the same resting pose is expected.
  for (int framesBetween : {20, 3}) {
    for (Region region : {Region::BLACK, Region::WHITE, Region::BLACK}) {
      piece.Flip(region, {0.7f, 0, -0.7f});
      Frames(framesBetween);
    }
    Frames(20);
    EXPECT_GT(piece.Body().transform.Up().y, 0.99f);
    EXPECT_NEAR(piece.GetTransform().LocalPosition().y, GamePiece::PositionY, 0.001f);
  }
}

TEST_F(BoardTest, APictureFollowsItsDiscAndLeavesWithItsCharacter) {
  CurrentScene().Mode = GameMode::FIRST_PLAY;
  PieceAtlasTable::Instance().InitializeAtlasMap(PlayerType::PLAYER, CardsOf("p", "ab"), true, false);
  PieceAtlas::InitializeAtlases(PieceAtlasGenerator::CreateEmptyTexture(), PieceAtlasGenerator::CreateEmptyTexture());
  const Mesh& mesh = *PieceAtlas::GetAtlasByName(AtlasName::ATLAS_1)->GetComponent<MeshRenderer>()->SharedMesh();
  // These are references into the mesh, so the checks below see its vertices change without
  // fetching them again. Card p1 has index 1, so its picture starts one VSIZE in, behind the
  // vertices of p0.
  const Vector3 &first = mesh.vertices[PieceAtlas::VSIZE], &last = mesh.vertices[2 * PieceAtlas::VSIZE - 1];

  GamePiece& piece = *Cell(2, 2).Piece();
  Run(piece.RegisterChara({.assetId = "b", .cardUqId = "p1"}));
  Cell(5, 0).SetPiece(&piece);
  Frames(1);
  // The first and last vertex are opposite corners, so their midpoint is the middle of the
  // picture. It has to lie at the piece after the move to another cell.
  EXPECT_LT(Distance((first + last) / 2, piece.GetTransform().Position()), 0.3f);
  EXPECT_GT(Distance(first, last), 3);
  piece.Object().SetActive(false);
  // A picture that is out of sight keeps its vertices but has them drawn together into one point,
  // so equal corners mean hidden.
  EXPECT_EQ(first, last);
  piece.Object().SetActive(true);
  Run(piece.BackCharaThumb(SubstanceMode::CAMERAZOOM));
  EXPECT_GT(Distance(first, last), 3);
  piece.Flip(Region::BLACK, {1, 0, 0});
  // No frame runs between the flip and this check, so the picture has to go within the call
  // itself.
  EXPECT_EQ(first, last);

  // A card without an atlas cell still gives the piece its character. The lack is reported once,
  // and that expected report is then cleared.
  Run(piece.RegisterChara({.assetId = "z", .cardUqId = "without a cell"}));
  EXPECT_TRUE(piece.HasChara());
  EXPECT_EQ(CrashReports().size(), 1u);
  ClearCrashReports();
}

TEST_F(BoardTest, AFlareEndsAlsoWhenItsPieceIsGoneOrItNeverShone) {
  GamePiece& piece = *Cell(2, 2).Piece();
  // Hiding a flare that was not shown yet must still be a routine that ends.
  Run(piece.HideFrare());
  Run(piece.ShowFrare());
  EXPECT_TRUE(piece.Piece_flare().IsPaused());
  Run(piece.HideFrare());
  EXPECT_TRUE(piece.Piece_flare().IsStopped());
  // The piece is destroyed 0.1 seconds into the showing, and the flare's routine has to end
  // without it.
  Run(Routine2::Parallel(piece.ShowFrare(),
                         Routine2::Then(0.1f, Routine2::Func([&] { piece.Object().DestroyNow(); }))));
}

TEST_F(BoardTest, AFigureGivesBackTheFireballsThatItNeverShot) {
  GameChara& figure = *BattleObjectPool::CharaPool().New();
  board->AttachChara({2, 2}, figure, SubstanceMode::CAMERAZOOM);
  // The three fireballs are borrowed here and not shot, so only the removal of the figure can
  // bring the pool back to 0.
  figure.PrepareShoot(3);
  Run(figure.Show());
  Run(figure.Hide(false));
  EXPECT_TRUE(figure.Object().ActiveSelf());
  Cell(2, 2).RemoveChara();
  EXPECT_EQ(BattleObjectPool::FBPool().InUse(), 0);
}

TEST(PieceAtlasTableTest, ANewWaveKeepsDrawnPicturesAndNeverGetsMoreCells) {
  PieceAtlasTable table;
  // Seventeen cards are one more than the first atlas holds: p0 to p15 fill its 16 cells, and p16
  // opens the second at cell 0. The opponents a, b and c follow it in cells 1, 2 and 3.
  table.InitializeAtlasMap(PlayerType::PLAYER, CardsOf("p", std::string(17, 'x')), false, false);
  table.InitializeAtlasMap(PlayerType::OPPONENT, CardsOf("e", "abc"), false, false);
  EXPECT_EQ(table.GetAtlasAddressByCardUqId("p16"), (PieceAtlasAddress{AtlasName::ATLAS_2, 0}));

  const auto drawn = table.UpdateEnemyPieceAtlasList(CardsOf("n", "dcec"));
  ASSERT_EQ(drawn.size(), 2u);
  // The new wave asks for d, c, e and c. The first c keeps cell 3, where its picture is already
  // drawn; d and e take over cells 1 and 2, which makes the two pictures to draw. The second c
  // finds none of the three cells left and gets -1.
  const int CELLS[] = {1, 3, 2, -1};
  for (int i = 0; i < 4; ++i)
    EXPECT_EQ(table.GetAtlasAddressByCardUqId("n" + std::to_string(i)).AtlasCellIndex, CELLS[i]) << i;
  EXPECT_FALSE(table.GetAtlasAddressByCardUqId("e0").HasCell());
  EXPECT_FALSE(PieceAtlasTable::GetAddressByTotalIndex(48).HasCell());
}

}  // namespace
}  // namespace game
