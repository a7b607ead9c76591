/*
 * Starts the gallery and returns the result of gallery::Run as exit code.
 */
#include "tools/gallery/gallery.h"

int main(int count, char** arguments) {
  return gallery::Run(count, arguments, "gallery");
}
