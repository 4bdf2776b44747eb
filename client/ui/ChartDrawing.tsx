import { BarChart, LineChart, PieChart } from 'echarts/charts'
import { GridComponent, TooltipComponent } from 'echarts/components'
import { type EChartsCoreOption, type EChartsType, init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'
import { useEffect, useRef } from 'react'
import styles from './Chart.module.css'

use([BarChart, LineChart, PieChart, GridComponent, TooltipComponent, SVGRenderer])

interface ChartDrawingProps {
  options: EChartsCoreOption
  /** The place whose values float beside it; nothing: those where the pointer is. */
  point?: number
  /** Somebody has pressed on one of the places along its side. */
  onPick?(index: number): void
}

/** The library's part of a chart. It loads when somebody first sees one. */
export function ChartDrawing({ options, point, onPick }: ChartDrawingProps) {
  const place = useRef<HTMLDivElement>(null)
  const chart = useRef<EChartsType>(undefined)
  const pick = useRef(onPick)
  pick.current = onPick

  useEffect(() => {
    const drawing = init(place.current)
    chart.current = drawing
    const observer = new ResizeObserver(() => drawing.resize())
    observer.observe(place.current!)
    drawing.getZr().on('click', ({ offsetX, offsetY }) => {
      if (pick.current) pick.current(drawing.convertFromPixel({ gridIndex: 0 }, [offsetX, offsetY])[0]!)
    })
    return () => {
      observer.disconnect()
      drawing.dispose()
    }
  }, [])
  useEffect(() => chart.current!.setOption(options, { notMerge: true }), [options])
  useEffect(() => {
    if (point === undefined) chart.current!.dispatchAction({ type: 'hideTip' })
    else chart.current!.dispatchAction({ type: 'showTip', seriesIndex: 0, dataIndex: point })
  }, [point, options])

  return <div ref={place} className={styles.drawing} aria-hidden />
}
