#!/bin/sh
# Draws the sample videos again; needs ffmpeg with libvpx, libopus and drawtext.
set -e
cd "$(dirname "$0")"

# Of each slide, and frames a second.
seconds=2
rate=12

# Colour, then one line a slide.
slides() {
  colour=$1
  shift
  number=0
  filter="null"
  for words in "$@"; do
    from=$((number * seconds))
    number=$((number + 1))
    during="enable='between(t,$from,$((from + seconds))-0.04)'"
    filter="$filter,drawtext=font=DejaVu Sans:fontcolor=white:fontsize=88:x=48:y=70:text='$number':$during"
    filter="$filter,drawtext=font=DejaVu Sans:fontcolor=white:fontsize=30:x=48:y=200:text='$words':$during"
  done
  length=$((number * seconds))
  inputs="-f lavfi -i color=c=$colour:s=640x360:r=$rate:d=$length -f lavfi -i sine=frequency=220:duration=$length"
  codecs="-c:v libvpx-vp9 -crf 40 -b:v 0 -g 12 -c:a libopus -b:a 16k -ac 1"
}

slides 0x0b5f73 'Dur ve düşün' 'Tehlikeyi ara' 'Riski değerlendir' 'Önlemini al' 'Güvenle çalış'
ffmpeg -loglevel error -y $inputs -vf "$filter" -filter:a volume=0.05 $codecs five-steps.webm

slides 0x23784a 'Kemerini kontrol et' 'Bağlantı noktanı seç' 'Her an bağlı kal'
ffmpeg -loglevel error -y $inputs -vf "$filter" -filter:a volume=0.05 $codecs \
  -f hls -hls_time 2 -hls_playlist_type vod -hls_segment_type fmp4 -hls_flags single_file \
  -hls_segment_filename harness.mp4 harness.m3u8

# Long enough for attendance checks; silent, to be small.
seconds=30
rate=1
slides 0x2b4a66 'Yalnızca belgeli operatör kullanır' 'Vardiyadan önce kontrol et' 'Emniyet kemerini tak' \
  'Taşıma kapasitesini aşma' 'Yükü yerden 15-20 cm yukarıda taşı' 'Yaya yolundan uzak dur' \
  'Köşelerde yavaşla, korna çal' 'Görüş kapalıysa geri git' 'Rampada yükü yokuş yukarı tut' \
  'Çatalın üstünde insan taşıma' 'Park et, çatalı indir, anahtarı al'
ffmpeg -loglevel error -y $inputs -vf "$filter" $codecs -an forklift.webm
