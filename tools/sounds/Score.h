#pragma once

#include <string>
#include <vector>

// What the written scores of assets/sounds say, ready to be played. Their language is told in the README there.
// Times are in milliseconds, levels in decibels, pitches in semitones (60 is middle C).

enum class Source { kSine, kTriangle, kSaw, kNoise, kString, kVoice };

/// The mouth of a small creature: the three tones that colour its voice, in hertz.
struct Vowel {
  double formants[3] = {0, 0, 0};
};

/// One of the tones that sound together when an instrument is played.
struct Layer {
  Source source = Source::kSine;
  double ratio = 1;  // to the pitch of the note
  double fixed = 0;  // hertz, whatever the note; 0 follows the note
  Vowel mouthFrom, mouthTo;

  double level = 0;
  double attack = 1, decay = 0, release = 0;  // decay and release: the time to fall by 60 dB; 0 is none
  double glide = 0, glideTime = 0;            // starts so many semitones away and arrives in this time
  double vibratoRate = 0, vibratoDepth = 0;   // hertz, semitones
  double tremoloRate = 0, tremoloDepth = 0;   // hertz, share of the level
  double lowpass = 0, highpass = 0, band = 0, resonance = 0.7;  // hertz; 0 is none
  double sweep = 1, sweepTime = 0;                              // the filters move to this multiple of their place
};

using Instrument = std::vector<Layer>;

/// Somebody's place in the ensemble.
struct Part {
  std::string name;
  Instrument instrument;
  double volume = 0, pan = 0, reverb = -100;  // pan: -1 left to 1 right
  double human = 0;                           // how late a note may come; it also varies in strength
  double strum = 0;                           // between the notes of a chord, from the lowest up
};

struct Note {
  std::size_t part = 0;
  double start = 0, length = 0, pitch = 60, strength = 0.8;
};

/// One file to be made.
struct Sound {
  std::string name;
  bool isMusic = false;  // its end runs on into its beginning
  double channels = 1;
  double loudness = -14, length = 0, quality = 0.3;
  double bar = 1000, beats = 4, swing = 50;  // swing: how much of a beat its first half takes, in percent
  double transpose = 0, room = 1200;
  std::vector<Part> parts;
  std::vector<Note> notes;
};

/// Reads the files as if they were one. Throws an error that names the file and the line.
std::vector<Sound> readScores(const std::vector<std::string>& paths);
