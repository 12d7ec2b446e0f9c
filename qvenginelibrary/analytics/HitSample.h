#pragma once

#include "Application.h"
#include "Random.h"

/// Which devices send hits is drawn once for each rate in percent, and kept as a record {rate, collecting}. Answers the
/// kept record when it is one for this rate, or else a new one, to be kept.
inline Record sampleFor(double rate, const Value& kept) {
  if (kept["collecting"].isBool() && kept["rate"] == Value(rate)) return kept.get(Record());
  return {{"rate", rate}, {"collecting", app().random.real() <= rate / 100}};
}
