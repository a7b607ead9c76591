// What scrolls and pages, for the templates of canvas screens.
//
//   node Marks 400 24 at 0 60
//     row 18 middle
//     node Mark 20 20 hidden
//       image #6f5d52 round 10
//       node On 20 20
//         image #e6c878 round 10
//   node Banners 928 400 at 0 300
//     node Banner 928 400 hidden
//       image #87756f round 20
//     scrolls
//     component InfiniteScroll item Banners/Banner copies 4 offset 928
//     component ScrollRectSnap unit 928 length 4 threshold 60 seconds 0.3 auto 5 mark Marks/Mark
//
// Paths lead from the node's parent to what is described above the line. The words of each component:
//
//   CanvasSectionTableView  bar PATH (the handle of its bar)
//   InfiniteScroll          item PATH, copies NUMBER, offset WIDTH
//   ScrollRectSnap          unit WIDTH, length NUMBER, limited, threshold PIXELS, seconds FOR-A-PAGE, auto SECONDS,
//                           previous PATH, next PATH, mark PATH (copied for each page; its first child shows it)
//   PageController          horizontal, vertical, previous PATH, next PATH
//   PinchZoom               target PATH, min SCALE, max SCALE, inches FOR-A-SCALE, seconds TO-FOLLOW, noTaps
//   MultiScroll, ScrollFocus, ScrollRectVelocityMultiplyer: none
//
// All but PinchZoom, which brings its own scroll view, stand below a line "scrolls".
#pragma once

namespace game {

void RegisterScrollTemplates();

}  // namespace game
