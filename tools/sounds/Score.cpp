#include "Score.h"

#include <algorithm>
#include <fstream>
#include <map>
#include <sstream>
#include <stdexcept>

namespace {

const std::map<std::string, Source> kSources = {{"sine", Source::kSine},     {"triangle", Source::kTriangle},
                                                {"saw", Source::kSaw},       {"noise", Source::kNoise},
                                                {"string", Source::kString}, {"voice", Source::kVoice}};

const std::map<std::string, Vowel> kVowels = {{"oo", {{460, 1050, 3300}}},
                                              {"oh", {{680, 1250, 3500}}},
                                              {"ah", {{1150, 1800, 3900}}},
                                              {"eh", {{800, 2700, 4000}}},
                                              {"ee", {{430, 3400, 4500}}}};

/// A word of the language and the numbers that follow it.
template <class Target>
using Settings = std::map<std::string, std::vector<double Target::*>>;

const Settings<Layer> kLayerSettings = {{"at", {&Layer::fixed}},
                                        {"level", {&Layer::level}},
                                        {"attack", {&Layer::attack}},
                                        {"decay", {&Layer::decay}},
                                        {"release", {&Layer::release}},
                                        {"glide", {&Layer::glide, &Layer::glideTime}},
                                        {"vibrato", {&Layer::vibratoRate, &Layer::vibratoDepth}},
                                        {"tremolo", {&Layer::tremoloRate, &Layer::tremoloDepth}},
                                        {"lowpass", {&Layer::lowpass}},
                                        {"highpass", {&Layer::highpass}},
                                        {"band", {&Layer::band}},
                                        {"resonance", {&Layer::resonance}},
                                        {"sweep", {&Layer::sweep, &Layer::sweepTime}}};

const Settings<Part> kPartSettings = {{"volume", {&Part::volume}},
                                      {"pan", {&Part::pan}},
                                      {"reverb", {&Part::reverb}},
                                      {"human", {&Part::human}},
                                      {"strum", {&Part::strum}}};

const Settings<Sound> kSoundSettings = {
    {"loudness", {&Sound::loudness}}, {"length", {&Sound::length}},       {"quality", {&Sound::quality}},
    {"bar", {&Sound::bar}},           {"beats", {&Sound::beats}},         {"swing", {&Sound::swing}},
    {"room", {&Sound::room}},         {"transpose", {&Sound::transpose}}, {"channels", {&Sound::channels}}};

constexpr double kAccent = 1, kPlain = 0.8, kGhost = 0.5;
constexpr std::size_t kFinestDivision = 48;  // a bar of 7 or 9 notes is a slip of the pen

using Words = std::vector<std::string>;

Words wordsOf(const std::string& text) {
  std::istringstream stream(text);
  Words words;
  for (std::string word; stream >> word;) words.push_back(word);
  return words;
}

double numberOf(const std::string& word) {
  std::size_t used = 0;
  double number = 0;
  try {
    number = std::stod(word, &used);
  } catch (const std::logic_error&) {
  }
  if (used == 0 || used != word.size()) throw std::runtime_error("\"" + word + "\" is no number");
  return number;
}

template <class Value>
const Value& find(const std::map<std::string, Value>& table, const std::string& word) {
  auto found = table.find(word);
  if (found == table.end()) throw std::runtime_error("unknown word \"" + word + "\"");
  return found->second;
}

const std::string& wordAt(const Words& words, std::size_t index) {
  if (index >= words.size()) throw std::runtime_error("something is missing at the end");
  return words[index];
}

std::string withBracketsApart(const std::string& text) {
  std::string apart;
  for (char letter : text) {
    apart += letter == '[' || letter == ']' ? std::string{' ', letter, ' '} : std::string{letter};
  }
  return apart;
}

template <class Target>
void readSettings(const Words& words, std::size_t from, const Settings<Target>& settings, Target& target) {
  while (from < words.size()) {
    for (auto member : find(settings, words[from++])) target.*member = numberOf(wordAt(words, from++));
  }
}

Layer readLayer(const Words& words) {
  Layer layer;
  layer.source = find(kSources, words[0]);
  std::size_t next = 1;
  if (layer.source == Source::kVoice) {
    layer.mouthFrom = find(kVowels, wordAt(words, next++));
    layer.mouthTo = find(kVowels, wordAt(words, next++));
  } else if (next < words.size() && !kLayerSettings.contains(words[next])) {
    layer.ratio = numberOf(words[next++]);
  }
  readSettings(words, next, kLayerSettings, layer);
  return layer;
}

/// "f#4", "bb3", or "x" for instruments without pitch.
double readPitch(const std::string& name) {
  if (name == "x") return 60;
  static const std::map<char, int> steps = {{'c', 0}, {'d', 2}, {'e', 4}, {'f', 5}, {'g', 7}, {'a', 9}, {'b', 11}};
  auto step = name.empty() ? steps.end() : steps.find(name[0]);
  if (step == steps.end()) throw std::runtime_error("\"" + name + "\" is no note");
  const bool sharp = name.substr(1, 1) == "#", flat = name.substr(1, 1) == "b";
  const double octave = numberOf(name.substr(sharp || flat ? 2 : 1));
  return 12 * (octave + 1) + step->second + sharp - flat;
}

/// Part of the form. Its notes are timed in bars.
struct Phrase {
  std::string name;
  std::vector<Note> notes;
  std::map<std::size_t, std::size_t> barsOfPart;

  std::size_t bars() const {
    std::size_t most = 0;
    for (auto& [part, bars] : barsOfPart) most = std::max(most, bars);
    return most;
  }
};

class Reader {
 public:
  void readLine(const std::string& line) {
    const Words words = wordsOf(line.substr(0, line.find("# ")));
    if (words.empty() || words[0] == "#") return;
    if (line[0] == ' ' && !instrument.empty()) return instruments[instrument].push_back(readLayer(words));
    instrument.clear();
    const std::string& word = words[0];
    if (word == "instrument") return startInstrument(wordAt(words, 1));
    if (word == "sound" || word == "music") return startSound(wordAt(words, 1), word == "music");
    if (word == "part") return readPart(words);
    if (word == "phrase") return phrases.push_back({wordAt(words, 1), {}, {}});
    if (word == "form") return void(form = Words(words.begin() + 1, words.end()));
    if (line.find('|') != std::string::npos) return readBars(partNamed(word), line.substr(line.find('|') + 1));
    readSettings(words, 0, kSoundSettings, current());
  }

  std::vector<Sound> finish() {
    finishSound();
    return std::move(sounds);
  }

 private:
  /// What stands before the first sound holds for all of them.
  Sound& current() { return sounds.empty() ? common : sounds.back(); }

  void startInstrument(const std::string& name) {
    instrument = name;
    instruments[name].clear();
  }

  void startSound(const std::string& name, bool isMusic) {
    finishSound();
    sounds.push_back(common);
    sounds.back().name = name;
    sounds.back().isMusic = isMusic;
    if (isMusic) sounds.back().channels = 2;
  }

  void readPart(const Words& words) {
    Part part{.name = wordAt(words, 1), .instrument = find(instruments, wordAt(words, 2))};
    readSettings(words, 3, kPartSettings, part);
    auto& parts = current().parts;
    auto same = std::find_if(parts.begin(), parts.end(), [&](const Part& other) { return other.name == part.name; });
    if (same == parts.end()) {
      parts.push_back(part);
    } else {
      *same = part;
    }
  }

  std::size_t partNamed(const std::string& name) {
    auto& parts = current().parts;
    for (std::size_t i = 0; i < parts.size(); ++i) {
      if (parts[i].name == name) return i;
    }
    throw std::runtime_error("nobody here is called \"" + name + "\"");
  }

  void readBars(std::size_t part, const std::string& text) {
    if (phrases.empty()) phrases.push_back({"", {}, {}});
    held = phrases.back().notes.size();
    std::istringstream bars(text);
    for (std::string bar; std::getline(bars, bar, '|');) {
      Words words = wordsOf(withBracketsApart(bar));
      if (words.empty()) continue;
      if (words == Words{"%"}) words = lastBar[part];
      lastBar[part] = words;
      const std::size_t index = phrases.back().barsOfPart[part]++;
      readSteps(part, words, static_cast<double>(index), 1);
    }
  }

  /// The steps share their time evenly; a group in brackets is one step that is shared again.
  void readSteps(std::size_t part, const Words& words, double start, double length) {
    std::vector<Words> steps;
    int depth = 0;
    for (auto& word : words) {
      if (word == "]") --depth;
      if (depth < 0) break;
      if (depth == 0 && word != "]") steps.emplace_back();
      if (depth > 0 || (word != "[" && word != "]")) steps.back().push_back(word);
      if (word == "[") ++depth;
    }
    if (depth != 0 || steps.empty()) throw std::runtime_error("this bar is empty, or its brackets do not match");
    if (kFinestDivision % steps.size() != 0) {
      throw std::runtime_error("a bar cannot be shared by " + std::to_string(steps.size()));
    }
    const double step = length / static_cast<double>(steps.size());
    for (auto& inner : steps) {
      if (inner.size() > 1) {
        readSteps(part, inner, start, step);
      } else {
        readStep(part, inner[0], start, step);
      }
      start += step;
    }
  }

  void readStep(std::size_t part, std::string word, double start, double length) {
    auto& notes = phrases.back().notes;
    if (word == "-") {
      if (held == notes.size()) throw std::runtime_error("there is no note to hold");
      for (std::size_t i = held; i < notes.size(); ++i) notes[i].length += length;
      return;
    }
    held = notes.size();
    if (word == ".") return;
    const double strength = word.back() == '!' ? kAccent : word.back() == '?' ? kGhost : kPlain;
    if (strength != kPlain) word.pop_back();
    std::istringstream chord(word);
    for (std::string name; std::getline(chord, name, '+');) {
      notes.push_back({part, start, length, readPitch(name), strength});
    }
  }

  /// Lays the phrases one after the other and turns bars into time.
  void finishSound() {
    if (sounds.empty()) return;
    Sound& sound = sounds.back();
    if (form.empty()) {
      for (auto& phrase : phrases) form.push_back(phrase.name);
    }
    std::size_t bars = 0;
    for (auto& name : form) {
      const Phrase& phrase = phraseNamed(name);
      for (Note note : phrase.notes) {
        const double start = timeAt(sound, static_cast<double>(bars) + note.start);
        note.length = timeAt(sound, static_cast<double>(bars) + note.start + note.length) - start;
        note.start = start;
        note.pitch += sound.transpose;
        sound.notes.push_back(note);
      }
      bars += phrase.bars();
    }
    if (sound.length == 0) sound.length = static_cast<double>(bars) * sound.bar;
    phrases.clear();
    form.clear();
    lastBar.clear();
  }

  const Phrase& phraseNamed(const std::string& name) {
    auto phrase = std::find_if(phrases.begin(), phrases.end(), [&](const Phrase& other) { return other.name == name; });
    if (phrase == phrases.end()) throw std::runtime_error("there is no phrase \"" + name + "\"");
    for (auto& [part, bars] : phrase->barsOfPart) {
      if (bars != phrase->bars()) {
        throw std::runtime_error("in phrase \"" + name + "\" the " + sounds.back().parts[part].name + " has " +
                                 std::to_string(bars) + " bars of " + std::to_string(phrase->bars()));
      }
    }
    return *phrase;
  }

  static double timeAt(const Sound& sound, double bars) {
    const double beats = bars * sound.beats, whole = static_cast<double>(static_cast<long>(beats + 1e-9));
    const double part = beats - whole, first = sound.swing / 100;
    const double swung = part < 0.5 ? part * 2 * first : first + (part - 0.5) * 2 * (1 - first);
    return (whole + swung) * sound.bar / sound.beats;
  }

  std::map<std::string, Instrument> instruments;
  std::string instrument;
  Sound common;
  std::vector<Sound> sounds;
  std::vector<Phrase> phrases;
  Words form;
  std::map<std::size_t, Words> lastBar;
  std::size_t held = 0;  // the notes from here on are lengthened by the next "-"
};

}  // namespace

std::vector<Sound> readScores(const std::vector<std::string>& paths) {
  Reader reader;
  std::string place;
  try {
    for (auto& path : paths) {
      std::ifstream file(path);
      if (!file) throw std::runtime_error("cannot be read: " + path);
      int number = 0;
      for (std::string line; std::getline(file, line);) {
        place = path + ":" + std::to_string(++number) + ": ";
        reader.readLine(line);
      }
    }
    return reader.finish();
  } catch (const std::exception& error) {
    throw std::runtime_error(place + error.what());
  }
}
