#include "tools/gallery/gallery.h"

// There is no title screen yet, so the program shows its gallery.
int main(int count, char** arguments) {
  return gallery::Run(count, arguments, "./play");
}
