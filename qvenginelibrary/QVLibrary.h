#pragma once

#include "Handle.h"

/// Starts the library: loads its services one after the other, in the order on which they rely. One that cannot be
/// loaded is reported on the console, and the others go on without it.
class Library : public Counted {
 public:
  Library();
};

inline constexpr Handle<Library> QVLibrary{"qvenginelibrary.QVLibrary"};
