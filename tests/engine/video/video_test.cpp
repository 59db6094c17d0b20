// Films: read on a worker and shown in a texture.

#include "engine/video/video_player.h"

#include "engine/draw/texture.h"
#include "engine/video/film.h"
#include "support/world.h"

namespace engine {

static const std::string kFilm = Files::Built() / "club/banners/phone_top_member.mp4";  // five seconds, 20 pictures each

TEST(FilmTest, ComesApartAsOftenAsOneLikes) {
  Film film(kFilm);
  EXPECT_EQ(film.Width(), 1360);
  EXPECT_NEAR(film.Length(), 5, 0.1);
  // The second round must give the same pictures and as much sound as the first, so Rewind() has
  // to bring back both.
  for (int round = 0; round < 2; ++round, film.Rewind()) {
    int pictures = 0;
    double heard = 0, last = -1;
    for (Film::Part part; film.Next(part);) {
      if (!part.IsPicture()) {
        // Two samples belong to each moment, hence the half. Added up, the parts must last as long
        // as the film.
        heard += static_cast<double>(part.sound.size()) / 2 / Film::kRate;
        continue;
      }
      ++pictures;
      // `last` begins at -1, so a first picture at 0 passes too. Sound and pictures come mixed,
      // but pictures among themselves in the order of their times.
      EXPECT_GT(part.at, last);
      last = part.at;
      // Four values for each pixel, with no padding at the end of a row.
      ASSERT_EQ(part.picture.size(), 4u * static_cast<std::size_t>(film.Width() * film.Height()));
    }
    EXPECT_EQ(pictures, 100);
    EXPECT_NEAR(heard, 5, 0.1);
  }
  // A missing file and one that is no film both fail in the constructor, so there is no half open
  // Film to ask.
  EXPECT_THROW(Film("/nowhere.mp4"), std::runtime_error);
  EXPECT_THROW(Film(Files::Built() / "subscription_games_data.json"), std::runtime_error);
}

class VideoWorld : public World {
 protected:
  VideoWorld() { Write("scenes/empty.json", R"({ "objects": [] })"); }
  bool Until(const std::function<bool()>& condition) {
    // The film is read on a worker in real time, which frames alone could outrun. With the short
    // sleeps this waits at least 4 seconds (20000 * 200 µs) before it gives up.
    for (int i = 0; i < 20000 && !condition(); ++i) Frames(), usleep(200);
    return condition();
  }
};

TEST_F(VideoWorld, AFilmPlaysLoopsAndLetsGo) {
  Start("empty");
  auto& player = Object::Create("Film").Add<VideoPlayer>();
  int started = 0, ended = 0;
  std::string problem;
  Tracked listener;
  player.onStarted.Add(listener, [&] { ++started; });
  player.onEnded.Add(listener, [&] { ++ended; });
  player.onError.Add(listener, [&](const std::string& text) { problem = text; });

  player.SetURL(kFilm);
  player.Play();
  EXPECT_FALSE(player.IsPlaying()) << "there is nothing to see yet";
  ASSERT_TRUE(Until([&] { return player.IsPlaying(); }));
  EXPECT_EQ(player.Picture()->width, player.Width());
  player.Pause();
  const float paused = player.PlayTime();
  Frames(10);
  EXPECT_EQ(player.PlayTime(), paused);
  player.Play();
  ASSERT_TRUE(Until([&] { return ended == 1; }));
  // Going on after a pause is no new start.
  EXPECT_EQ(started, 1);
  EXPECT_FALSE(player.IsPlaying());

  player.loop = true;
  player.Stop();
  EXPECT_FALSE(player.Picture());
  player.Play();
  ASSERT_TRUE(Until([&] { return player.PlayTime() > 4; }));
  // From beyond 4 back to below 1 is only possible by beginning again. `ended` is still 1 at the
  // bottom, so a turn of the loop isn't told as an end.
  ASSERT_TRUE(Until([&] { return player.PlayTime() < 1; }));
  EXPECT_TRUE(player.IsPlaying());
  // Weak, so that the test doesn't itself keep the texture alive. Switching the object off must
  // free it at once.
  const std::weak_ptr<Texture> picture = player.Picture();
  player.object().SetActive(false);
  EXPECT_FALSE(picture.lock());

  player.object().SetActive(true);
  player.SetURL("/nowhere.mp4");
  player.Play();
  ASSERT_TRUE(Until([&] { return !problem.empty(); }));
  EXPECT_FALSE(player.IsPlaying());
  EXPECT_EQ(ended, 1) << "what never began doesn't end";
}

}  // namespace engine
